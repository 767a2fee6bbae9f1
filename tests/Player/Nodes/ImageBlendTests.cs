using SkiaSharp;
using Storvane.Player.Commands;
using Storvane.Tests;
using Xunit;
using static Storvane.Player.ImageNode.BlendMode;

namespace Storvane.Player.Tests;

public sealed class ImageBlendTests
{
    private static readonly (SKColorF Source, SKColorF Behind)[] Pairs =
    [
        (new(0.9f, 0.55f, 0.2f), new(0.1f, 0.3f, 0.6f)),
        (new(0.3f, 0.5f, 0.7f), new(0.8f, 0.4f, 0.2f)),
        (new(0.15f, 0.4f, 0.85f), new(0.5f, 0.9f, 0.7f)),
        (new(0.6f, 0.35f, 0.15f, 0.5f), new(0.3f, 0.6f, 0.8f)),
    ];

    /// <summary>What image editors compute for one channel of the source (s) and of what lies behind (d).</summary>
    private static readonly Dictionary<ImageNode.BlendMode, Func<float, float, float>> Truth = new()
    {
        [Normal] = (s, _) => s,
        [Darken] = Math.Min,
        [Multiply] = (s, d) => s * d,
        [ColorBurn] = Burn,
        [LinearBurn] = (s, d) => Math.Max(0, s + d - 1),
        [Lighten] = Math.Max,
        [Screen] = (s, d) => 1 - (1 - s) * (1 - d),
        [ColorDodge] = Dodge,
        [LinearDodge] = (s, d) => Math.Min(1, s + d),
        [Overlay] = (s, d) => Hard(d, s),
        [SoftLight] = (s, d) => s < 0.5f ? d - (1 - 2 * s) * d * (1 - d) : d + (2 * s - 1) * (Bright(d) - d),
        [HardLight] = Hard,
        [VividLight] = (s, d) => s < 0.5f ? Burn(2 * s, d) : Dodge(2 * s - 1, d),
        [LinearLight] = (s, d) => Math.Clamp(d + 2 * s - 1, 0, 1),
    };

    /// <summary>Each cell shows the blended colour on its left and the true one on its right: no seam may be seen.</summary>
    [Fact]
    public void EveryModeGivesWhatImageEditorsGive()
    {
        const int width = 64, height = 34;
        var sheet = new TransformNode.Description { id = "sheet" };
        foreach (var mode in Truth.Keys)
        {
            for (var i = 0; i < Pairs.Length; i++)
            {
                var (source, behind) = Pairs[i];
                var (x, y) = (i * width, (int)mode * height);
                Add(x, y, width - 4, behind, Normal);
                Add(x, y, width / 2 - 2, source, mode);
                Add(x + width / 2 - 2, y, width / 2 - 2, True(mode, source, behind), Normal);
            }
        }
        var stage = new Stage(sheet).Play(Stage.Add("sheet"));
        using var picture = stage.Draw();
        Pictures.Save("blend-modes", picture);

        foreach (var mode in Truth.Keys)
        {
            for (var i = 0; i < Pairs.Length; i++)
            {
                var seen = picture.ReadPixel(i * width + 10, (int)mode * height + 10);
                var truth = picture.ReadPixel(i * width + width - 10, (int)mode * height + 10);
                Assert.True(Difference(seen, truth) <= 3, $"{mode} of {Pairs[i]} gives {seen}, not {truth}");
            }
        }

        void Add(int x, int y, int w, SKColorF color, ImageNode.BlendMode mode) => sheet.AddChild(new ImageNode.Description
        {
            layer = "front", x = x, y = y, w = w, h = height - 4,
            r = color.Red, g = color.Green, b = color.Blue, a = color.Alpha, blendMode = mode,
        });
    }

    private static SKColorF True(ImageNode.BlendMode mode, SKColorF source, SKColorF behind)
    {
        return new SKColorF(Channel(source.Red, behind.Red), Channel(source.Green, behind.Green), Channel(source.Blue, behind.Blue));

        float Channel(float s, float d) => float.Lerp(d, Truth[mode](s, d), source.Alpha);
    }

    private static int Difference(SKColor a, SKColor b) =>
        Math.Max(Math.Abs(a.Red - b.Red), Math.Max(Math.Abs(a.Green - b.Green), Math.Abs(a.Blue - b.Blue)));

    private static float Burn(float s, float d) => 1 - Math.Min(1, (1 - d) / s);

    private static float Dodge(float s, float d) => Math.Min(1, d / (1 - s));

    private static float Hard(float s, float d) => s < 0.5f ? 2 * s * d : 1 - 2 * (1 - s) * (1 - d);

    private static float Bright(float d) => d <= 0.25f ? ((16 * d - 12) * d + 4) * d : MathF.Sqrt(d);
}
