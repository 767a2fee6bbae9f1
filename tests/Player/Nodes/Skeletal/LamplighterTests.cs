using System.Numerics;
using SkiaSharp;
using Storvane.Host;
using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests;

public sealed class LamplighterTests
{
    private const int Moments = 10, Width = 330, Height = 380;

    [Fact]
    public void TheMirroredCharacterIsAnExactMirrorImage()
    {
        using var log = new LogLines();
        var content = new DollContent();
        Lamplighter.AddTo(content);
        var (plain, turned) = (Walk(content, "lamplighter/lamplighter_ske.json"), Walk(content, "lamplighter/turned_ske.json"));
        Assert.Empty(log);

        // Two rows for each half of the walk: the character, and its mirror image below.
        using var sheet = Art.Sheet(Moments / 2, [.. plain[..5], .. turned[..5], .. plain[5..], .. turned[5..]]);
        Pictures.Save("dragonbones-lamplighter", sheet);
        foreach (var (moment, image) in plain.Zip(turned))
        {
            var (pixels, mirrored) = (moment.Picture.ReadPixels(), image.Picture.ReadPixels());
            var different = 0;
            for (var i = 0; i < pixels.Length; i += 4)
            {
                var (row, column) = (i / 4 / Width, i / 4 % Width);
                if (Math.Abs(pixels[i] - mirrored[(row * Width + Width - 1 - column) * 4]) > 20)
                    different++;
            }
            Assert.True(different < 10, $"{different} pixels are different at {moment.Name}");
        }
    }

    private static (string Name, Texture Picture)[] Walk(DollContent content, string path)
    {
        var man = new DragonbonesNode.Description
        {
            id = path, path = path, atlasPaths = ["lamplighter/lamplighter_tex.json"], layer = path, animation = "walk"
        };
        var node = content.Build(man).FindNode(path)!;
        var pictures = new (string, Texture)[Moments];
        for (var moment = 0; moment < Moments; moment++)
        {
            for (var frame = 0; frame < 5; frame++)
                node.Update(moment == 0 ? 0 : 0.04f);
            pictures[moment] = ($"{moment * 0.2f:0.0} s", Art.Draw(Width, Height, canvas =>
            {
                canvas.Clear(new SKColor(0x4A, 0x55, 0x78));
                canvas.DrawRect(0, Height - 50, Width, 50, new SKPaint { Color = new SKColor(0x8A, 0x7C, 0x74) });
                new Renderer().Draw(content.Scene.GetLayerTransform(path)!, new Camera(new Vector2(0, 240), 290, Width, Height), canvas);
            }));
        }
        return pictures;
    }
}
