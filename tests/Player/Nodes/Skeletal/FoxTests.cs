using SkiaSharp;
using Storvane.Host;
using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests;

public sealed class FoxTests
{
    private const int Moments = 10, Columns = 5, Width = 300, Height = 340;

    private static readonly SKColor Evening = new(0x6E, 0x7C, 0xA8);

    [Fact]
    public void TheMirroredCharacterIsAnExactMirrorImage()
    {
        var content = new DollContent();
        foreach (var (name, data) in Fox.Files())
            content.Files["fox/" + name] = data;
        using var log = new LogLines();
        var scene = content.Build(Description("fox"), Description("mirrored"));
        var (plain, mirrored) = ((SpineNode)scene.FindNode("fox")!, (SpineNode)scene.FindNode("mirrored")!);
        Assert.Equal(
            ["fox/fox.json is shown without: physics constraints", "fox/mirrored.json is shown without: physics constraints"], log);

        using var sheet = new RenderTarget(Columns * Width * 2, Moments / Columns * Height);
        using var cell = new RenderTarget(Width, Height);
        var differences = new List<int>();
        for (var moment = 0; moment < Moments; moment++)
        {
            if (moment == Moments / 2)
            {
                plain.SetSkin("fairy");
                mirrored.SetSkin("fairy");
            }
            var (x, y) = (moment % Columns * Width * 2, moment / Columns * Height);
            var left = Draw(plain, moment, cell, sheet, x, y);
            var right = Draw(mirrored, moment, cell, sheet, x + Width, y);
            var different = 0;
            for (var i = 0; i < left.Length; i++)
            {
                var image = right[i / Width * Width + Width - 1 - i % Width];
                if (Math.Abs(left[i].Red - image.Red) + Math.Abs(left[i].Green - image.Green) + Math.Abs(left[i].Blue - image.Blue) > 60)
                    different++;
            }
            differences.Add(different);
        }
        Pictures.Save("spine-fox", sheet);
        // Edges may fall on the next pixel.
        Assert.All(differences, different => Assert.InRange(different, 0, 400));
    }

    private static SpineNode.Description Description(string file) =>
        new() { id = file, path = $"fox/{file}.json", atlasPath = "fox/fox.atlas", layer = file };

    private static SKColor[] Draw(SpineNode fox, int moment, RenderTarget cell, RenderTarget sheet, int x, int y)
    {
        fox.Animate("dance", moment / (float)Moments);
        new Renderer().Draw(fox.Object, new(0, 150), Height / 2f, cell, Evening);
        sheet.BeginDrawing().DrawImage(cell.Image, x, y, SKSamplingOptions.Default);
        using var pixels = SKBitmap.FromImage(cell.Image);
        return pixels.Pixels;
    }
}
