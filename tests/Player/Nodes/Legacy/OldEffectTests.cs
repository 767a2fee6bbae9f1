using System.Numerics;
using SkiaSharp;
using Storvane.Host;
using Storvane.Player.Commands;
using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests;

public sealed class OldEffectTests
{
    private static readonly ImageNode.Description Person = new()
    {
        id = "person", path = "person", layer = "front", w = 240, h = 480, x = 15, r = 0.5f,
    };

    [Fact]
    public void ABreathingImageSwaysWhereItsHeightsSay()
    {
        var breath = new BreathNode.Description { id = "breath", target = "person", heightmap = "heights", weightRY = 0.06f, speedG = 3 };
        var stage = new Stage(new TransformNode.Description { id = "someone", children = [Person, breath] });
        stage.Textures["heights"] = Art.Draw(2, 2, canvas =>
        {
            canvas.Clear(SKColors.Black);
            canvas.DrawRect(0, 0, 2, 1, new SKPaint { Color = SKColors.Red });
        });
        stage.Play(Stage.Add("someone"));
        var material = Image(stage).GetMaterials().Single();

        var frames = Enumerable.Range(0, 4)
            .Select(i => ($"frame {i}", (Texture)stage.Advance(MathF.PI / 12).Draw()))
            .ToArray();
        Pictures.Save("breathing", Art.Sheet(4, frames));
        var (low, high) = (new SKPointI(135, 20), new SKPointI(135, 470));
        Assert.Single(frames.Select(frame => frame.Item2.ReadPixel(low.X, low.Y)).Distinct());
        Assert.NotEqual(frames[0].Item2.ReadPixels(), frames[2].Item2.ReadPixels());

        // speedG drives red's vertical weight: three times as fast, it is reversed after a sixth of pi.
        var before = material.GetVector("_OffsetRG");
        stage.Advance(MathF.PI / 6);
        Assert.True(Vector4.Distance(-before, material.GetVector("_OffsetRG")) < 1e-4f);
        Assert.Equal(0, before.X);
        Assert.Equal(Vector4.Zero, material.GetVector("_OffsetBA"));
    }

    [Fact]
    public void AHeightTextureHasFourChannelsOfItsOwn()
    {
        // Everywhere, red is 255 and alpha 0.
        using var heights = new SKBitmap(new SKImageInfo(2, 2, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        new byte[] { 255, 0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0 }.CopyTo(heights.GetPixelSpan());
        ResourceProvider.Current = new MemoryProvider { Files = { ["heights"] = heights.Encode(SKEncodedImageFormat.Png, 100).ToArray() } };
        var loader = new BreathNode.Loader();
        loader.Load(["heights"], () => { });
        ResourceProvider.Current = null;

        Assert.Equal(new SKColor(50, 0, 0), Draw(new Vector4(0.5f, 0, 0, 0), default));
        Assert.Equal(new SKColor(150, 0, 0), Draw(default, new Vector4(0, 0, 0.5f, 0)));

        // The right pixel of a picture that is darker on the left.
        SKColor Draw(Vector4 offsetRG, Vector4 offsetBA)
        {
            using var picture = Texture.FromPixels(2, 1, [50, 0, 0, 255, 150, 0, 0, 255]);
            picture.Filter = TextureFilter.Pixels;
            var material = new Material { Look = Looks.Get("Breath") };
            material.SetTexture("_HeightTex", loader.Resource);
            material.SetVector("_OffsetRG", offsetRG);
            material.SetVector("_OffsetBA", offsetBA);
            using var target = new RenderTarget(2, 1);
            new Renderer().Draw(new WorldObject { Drawable = new Sprite(picture, material) }, new Vector2(1, 0.5f), 0.5f, target);
            return target.ReadPixel(1, 0);
        }
    }

    [Theory]
    [InlineData(1, 2, 1, 0, 1.5f, 0.5f)]
    [InlineData(1, 2, 1, 0, 0.5f, 1)]
    [InlineData(1, 2, 1, 0, 3, 0)]
    [InlineData(2, 1, 0, 1, 1.25f, 0.75f)]
    [InlineData(2, 2, 0.25f, 0.75f, 2, 0.75f)]
    [InlineData(2, 2, 0.25f, 0.75f, 1.5f, 0.25f)]
    public void ImagesFadeWithTheZoom(float from, float to, float alphaFrom, float alphaTo, float zoom, float alpha)
    {
        var kept = new ImageNode.Description { id = "kept", layer = "front" };
        var deeper = new TransformNode.Description { id = "deeper", children = [kept] };
        var group = new TransformNode.Description { id = "group", children = [Person, deeper] };
        var fade = new CameraAlphaNode.Description
        {
            id = "fade", targets = ["nobody", "group"], scaleFrom = from, scaleAlphaFrom = alphaFrom, scaleTo = to, scaleAlphaTo = alphaTo,
        };
        var stage = new Stage(new TransformNode.Description { id = "someone", children = [group, fade] });
        stage.Play(Stage.Add("someone"), new MoveCameraXY { scale = zoom }).Advance(0.1f);

        var color = Image(stage).GetMaterials().Single().Color;
        Assert.Equal((0.5f, alpha), (color.Red, color.Alpha));
        Assert.Equal(1, Image(stage, "kept").GetMaterials().Single().Color.Alpha);
    }

    private static ImageNode Image(Stage stage, string id = "person") =>
        (ImageNode)stage.Scene.GetObject("someone")!.Transform.FindNode(id)!;
}
