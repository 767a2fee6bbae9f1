using SkiaSharp;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>
/// Cherry petals that sway and turn over as they come down. Place it at the middle of the backdrop's upper edge, at 540, 2200.
/// </summary>
internal static class Petals
{
    private const int Frames = 32;

    public static StoryEffect Create() => new("petals", DrawPage(),
        Fall(1, "petal", -102, 2.6f, 2.3f).Always(4).Living(8, 11).Sized((0.55f, 1), (0.55f, 1)).With(2, 3, 4, 5),
        Fall(2, "petal", -96, 3.1f, 2.2f).Always(6).Living(12, 15).Sized((0.28f, 0.45f), (0.28f, 0.45f)).Fading(0.7f, 0.7f, 0.05f),
        Fall(3, "near", -110, 2.2f, 2.7f).Always(0.7f).Living(5, 6.5f).Sized((1.3f, 1.9f), (1.3f, 1.9f)).Fading(0.75f, 0.75f, 0.05f),
        // Fills the air at the beginning. The petals come during one whole swing, so that they don't swing in step.
        Drifting(4, -102, 2.6f, 44).Sized((0.55f, 1), (0.55f, 1)),
        Drifting(5, -96, 3.1f, 80).Sized((0.28f, 0.45f), (0.28f, 0.45f)));

    private static BundleData.Emitter Fall(int id, string picture, float heading, float swing, float screens) =>
        EmitterRecipe.Emitter(id, picture, heading).Animated(swing, Frames).FromStrip(1700, 100).Travelling(1100 * screens, 1200 * screens);

    private static BundleData.Emitter Drifting(int id, float heading, float swing, int count) =>
        Fall(id, "petal", heading, swing, 2).Always(count / swing).For(swing).FromStrip(1700, 4400).Living(9, 14).Fading(0.9f, 0.9f, 0.06f);

    private static AtlasPage DrawPage() => new AtlasPage(1024, 1024)
        .AddAnimation("petal", Frames, 116, 100, (sheet, share) => Swing(sheet, share, 1, 0))
        .AddAnimation("near", Frames, 116, 100, (sheet, share) => Swing(sheet, share, 0.95f, 2.4f));

    /// <summary>A petal on its way to the right: it swings to both sides and shows its front and its back in turn.</summary>
    private static void Swing(Sheet sheet, float share, float size, float blur)
    {
        var (sin, cos) = MathF.SinCos(share * MathF.Tau);
        var lean = MathF.Cos(share * MathF.Tau + 0.9f);
        var canvas = sheet.Canvas;
        canvas.Translate(-6 * MathF.Abs(sin), 22 * sin);
        canvas.RotateDegrees(38 * cos + 20);
        canvas.Scale(size, size * (0.3f + 0.7f * MathF.Abs(lean)) * MathF.Sign(lean));

        using var petal = Shapes.Curve(true,
            new(-26, 0), new(-12, -13), new(12, -18), new(25, -9), new(19, 0), new(25, 9), new(12, 18), new(-12, 13));
        var front = lean > 0;
        sheet.Fill(petal, SKShader.CreateLinearGradient(new SKPoint(-26, 0), new SKPoint(24, 0),
            front ? [Palette.Rose, Palette.Petal, Palette.Paper] : [Palette.Rose.To(Palette.Ember, 0.15f), Palette.Rose, Palette.Petal],
            [0, 0.45f, 1], SKShaderTileMode.Clamp), blur);
        if (blur > 0)
            return;

        using var shade = Shapes.Curve(true, new(-25, 1), new(0, 3), new(19, 1), new(24, 9), new(12, 17), new(-12, 12));
        sheet.Fill(shade, Palette.Rose.Fade(0.35f));
    }
}
