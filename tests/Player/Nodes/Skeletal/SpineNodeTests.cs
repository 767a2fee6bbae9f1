using SkiaSharp;
using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests;

public sealed class SpineNodeTests
{
    private readonly DollContent _content = new();

    [Fact]
    public void PlaysOnlyWhileVisible()
    {
        _content.SpineDoll.animation = "walk";
        var doll = Build();
        doll.Update(0.5f);
        Assert.Equal(55, Centre(doll));
        doll.SetVisible(false);
        doll.Update(0.5f);
        doll.SetVisible(true);
        Assert.Equal(55, Centre(doll));
        using var picture = _content.Draw();
        Assert.Equal(SKColors.Red, picture.ReadPixel(55, 10));
    }

    [Fact]
    public void PlaysInTheFramesOfASequence()
    {
        _content.SpineDoll.animation = "walk";
        var sequence = new SequenceNode.Description
        {
            id = "pages", frames = [new() { node = _content.SpineDoll, delay = 1 }, new() { delay = 1 }]
        };
        var scene = _content.Build(sequence);
        var doll = (SpineNode)scene.FindNode("doll")!;
        scene.Update(0.5f);
        Assert.Equal(55, Centre(doll));
        scene.Update(1);
        scene.Update(0.75f);
        Assert.Equal(92.5f, Centre(doll));
    }

    [Fact]
    public void ScrubbingShowsAFrozenMoment()
    {
        var doll = Build();
        doll.Animate("walk", 0.5f);
        doll.Update(1);
        Assert.Equal(80, Centre(doll));
        doll.Animate("walk", 0.25f);
        Assert.Equal(55, Centre(doll));

        // Another animation has replaced it on its track.
        doll.Animate("nod", 0, 1, 0, loop: true);
        doll.Animate("walk", 0.5f);
        Assert.Equal(80, Centre(doll));
        doll.Animate(null, 0);
        doll.Animate("walk", -1);
        doll.Update(0.2f);
        Assert.Equal(40, Centre(doll), 0.01f);
    }

    [Fact]
    public void AnimationNodesStartTracksAndKeepLoopsRunning()
    {
        var walk = new AnimationNode.Description { id = "walk", targetID = "doll", animation = "walk", speed = 0.5f };
        var nod = new AnimationNode.Description { id = "nod", targetID = "doll", animation = "nod", track = 1, loop = false };
        var scene = _content.Build(_content.SpineDoll, walk, nod);
        var doll = (SpineNode)scene.FindNode("doll")!;
        doll.Update(1);
        Assert.Equal((55, 15), (MathF.Round(Centre(doll)), doll.GetBounds()!.Value.Centre.Y));

        walk.speed = 1;
        scene.FindNode("walk")!.SetVisible(false);
        scene.FindNode("walk")!.SetVisible(true);
        doll.Update(0.5f);
        Assert.Equal(80, MathF.Round(Centre(doll)));
    }

    [Fact]
    public void SkinsChangeAtOnce()
    {
        var wide = new SpineSkinNode.Description { id = "wide", spineID = "doll", skin = "wide" };
        var doll = (SpineNode)_content.Build(_content.SpineDoll, wide).FindNode("doll")!;
        Assert.Equal(40, doll.GetBounds()!.Value.Size.X);
        using var log = new LogLines();
        doll.SetSkin("narrow");
        doll.SetSkin("narrow");
        Assert.StartsWith("Unable to set spine skin narrow ", Assert.Single(log));
        Assert.Equal(40, doll.GetBounds()!.Value.Size.X);
    }

    [Fact]
    public void NodesOfOneCharacterShareTheirTint()
    {
        var doll = _content.SpineDoll;
        var twin = new SpineNode.Description { id = "twin", path = doll.path, atlasPath = doll.atlasPath, layer = "front" };
        var scene = _content.Build(_content.SpineDoll, twin);
        scene.SetColor("front", new SKColorF(0, 1, 1), 1);
        using var picture = _content.Draw();
        Assert.Equal(SKColors.Black, picture.ReadPixel(30, 10));
    }

    [Fact]
    public void FaintGlowsStaySmooth()
    {
        // White of growing alpha from left to right, multiplied by it.
        using var glow = new SKBitmap(new SKImageInfo(40, 20, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        var numbers = glow.GetPixelSpan();
        for (var i = 0; i < numbers.Length; i++)
            numbers[i] = (byte)(i / 4 % 40);
        _content.Files["spine/doll.png"] = glow.Encode(SKEncodedImageFormat.Png, 100).ToArray();
        _content.Files["spine/doll.atlas"] = DollContent.Bytes("doll.png\nsize: 40, 20\npma: true\nred\nbounds: 0, 0, 20, 20\n");
        Build();
        using var picture = _content.Draw();
        for (var x = 1; x < 20; x++)
            Assert.Equal(new SKColor(255, 255, 255, (byte)x), picture.ReadPixel(20 + x, 10));
    }

    [Fact]
    public void ASlotsTwoColorsReplaceWhiteAndBlack()
    {
        var skeleton = System.Text.Encoding.UTF8.GetString(_content.Files["spine/doll.json"]);
        _content.Files["spine/doll.json"] = DollContent.Bytes(skeleton.Replace("\"attachment\":\"red\"", """
            "attachment":"red","color":"80ffffff","dark":"0040c0"
            """));
        var scene = _content.Build(_content.SpineDoll);
        using (var picture = _content.Draw())
            Assert.Equal(new SKColor(0x80, 0x40, 0xC0), picture.ReadPixel(30, 10));
        scene.SetColor("people", new SKColorF(1, 0.5f, 0), 1);
        using (var picture = _content.Draw())
            Assert.Equal(new SKColor(0x80, 0x20, 0), picture.ReadPixel(30, 10));
    }

    /// <summary>A slot with a red of 0xC0 over one with 0x40.</summary>
    [Theory]
    [InlineData("normal", 0xC0)]
    [InlineData("additive", 0xFF)]
    [InlineData("multiply", 0x30)]
    [InlineData("screen", 0xD0)]
    [InlineData("darken", 0x40)]
    [InlineData("lighten", 0xC0)]
    [InlineData("overlay", 0x60)]
    [InlineData("hardLight", 0xA1)]
    [InlineData("difference", 0x80)]
    [InlineData("subtract", 0)]
    [InlineData("invert", 0xBF)]
    public void SlotsBlendWithWhatLiesBehind(string blend, int red)
    {
        _content.Files["spine/doll.json"] = DollContent.Bytes("""
            {"bones":[{"name":"root","x":30,"y":10}],
             "slots":[{"name":"behind","bone":"root","attachment":"red","color":"40ffffff"},
              {"name":"front","bone":"root","attachment":"red","color":"c0ffffff","blend":"BLEND"}],
             "skins":[{"name":"default","attachments":{"behind":{"red":{}},"front":{"red":{}}}}]}
            """.Replace("BLEND", blend));
        Build();
        using var picture = _content.Draw();
        Assert.InRange(picture.ReadPixel(30, 10).Red, red - 1, red + 1);
    }

    private SpineNode Build() => (SpineNode)_content.Build(_content.SpineDoll).FindNode("doll")!;

    private static float Centre(SpineNode doll) => doll.GetBounds()!.Value.Centre.X;
}
