using SkiaSharp;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>
/// Sparks that rise from a fire and go out on their way. Place it at the middle of the lower edge, at 540, 0, or smaller at a fire.
/// </summary>
internal static class Embers
{
    private const int Frames = 24;

    public static StoryEffect Create() => new("embers", DrawPage(),
        Rise(1, 82, 1.7f).Always(11).Living(2.6f, 4.6f).Travelling(700, 1500, "easeOutSine").Sized((0.6f, 1), (0.15f, 0.3f))
            .With(2, 3, 4, 5),
        Rise(2, 97, 2.3f).Always(14).Living(3, 5.5f).Travelling(500, 1700, "easeOutSine").Sized((0.3f, 0.55f), (0.1f, 0.2f)),
        Rise(3, 90, 1.3f).Always(2.2f).Living(1.6f, 2.6f).Travelling(900, 1500, "easeOutQuad").Sized((1, 1.5f), (0.3f, 0.5f)),
        // Sparks close to the camera, out of focus.
        EmitterRecipe.Emitter(4, "blur", 94).Always(1.1f).FromStrip(1200, 300).Living(4, 6).Travelling(900, 1600).AsLight()
            .Colored(Palette.Amber, Palette.Ember).Fading(0.2f, 0, 0.3f).Sized((0.4f, 1), (0.5f, 1.2f)),
        // The glow of the fire itself breathes.
        EmitterRecipe.Emitter(5, "blur", 90).Always(2.5f).FromStrip(500, 10).Living(1.4f, 2.2f).AsLight()
            .Colored(Palette.Amber, Palette.Ember).Fading(0.16f, 0, 0.5f).Sized((6, 8), (8, 10)));

    private static BundleData.Emitter Rise(int id, float heading, float swing) =>
        EmitterRecipe.Emitter(id, "spark", heading).Animated(swing, Frames).FromStrip(900, 160).AsLight()
            .Colored(Palette.Cream, Palette.Ember).Fading(1, 0, 0.08f, "easeInQuad");

    private static AtlasPage DrawPage() => new AtlasPage(1024, 512)
        .AddAnimation("spark", Frames, 80, 110, Flicker)
        .Add("blur", 120, 120, sheet => sheet.Disc(58, (0, 1), (0.35f, 0.67f), (1, 0)));

    /// <summary>A spark on its way to the right that wavers and glows unevenly.</summary>
    private static void Flicker(Sheet sheet, float share)
    {
        var turn = share * MathF.Tau;
        sheet.Canvas.Translate(0, 26 * MathF.Sin(turn) + 7 * MathF.Sin(3 * turn));
        var glow = 0.72f + 0.28f * MathF.Sin(2 * turn + 1) * MathF.Cos(5 * turn);
        sheet.Disc(20, (0, 0.5f * glow), (1, 0));
        sheet.Oval(0, 0, 7, 4.6f, SKColors.White.Fade(glow), 0.7f);
    }
}
