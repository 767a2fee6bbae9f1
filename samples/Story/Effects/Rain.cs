/*
 * Builds rain from three falling layers and the splashes they leave behind. Fall and Splash hold
 * what their emitters have in common, and Create adds what differs in depth. Leaving ties a
 * falling layer to its splash emitters by id, while DrawPage supplies the pictures by name.
 */
using SkiaSharp;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>
/// Night rain in three depths that splashes where it lands. Place it at the middle of the backdrop's upper edge, at 540, 2200.
/// </summary>
internal static class Rain
{
    private const float Heading = -97;
    /// <summary>
    /// Ids used both to define the splash emitters and to refer to them in Leaving; they must
    /// differ from 1 to 3, which the layers take.
    /// </summary>
    private const int Ring = 4, Drops = 5, SmallRing = 6;

    /// <summary>
    /// The near layer travels at least 2600, past the lower edge 2200 below, so it leaves no
    /// splash.
    /// </summary>
    public static StoryEffect Create() => new("rain", DrawPage(),
        Fall(1, "drop", 190, 0.72f, 0.82f, 1950, 2190).Fading(0.5f, 0.35f).Leaving(Ring, Drops).With(2, 3),
        Fall(2, "drop", 280, 0.95f, 1.1f, 1730, 1900).Fading(0.26f, 0.2f).Sized((0.45f, 0.6f), (0.45f, 0.6f)).Leaving(SmallRing),
        Fall(3, "near", 20, 0.48f, 0.55f, 2600, 2700).Fading(0.3f),
        Splash(Ring, 0.4f).Sized((0.15f, 0.2f), (0.55f, 0.9f), "easeOutQuad"),
        EmitterRecipe.Emitter(Drops, "dot", 90).Once(3).FromPoint(4, 110).Living(0.2f, 0.34f).Thrown(2.5f, 5.5f, 0.42f)
            .Fading(0.7f).Sized((0.4f, 0.8f), (0.3f, 0.5f)).Colored(Palette.Paper, Palette.Mist),
        Splash(SmallRing, 0.3f).Sized((0.1f, 0.15f), (0.35f, 0.5f), "easeOutQuad"));

    private static BundleData.Emitter Fall(int id, string picture, float aSecond, float shortest, float longest, float near, float far) =>
        EmitterRecipe.Emitter(id, picture, Heading).Always(aSecond).FromStrip(1700, 60).Living(shortest, longest).Travelling(near, far)
            .Colored(Palette.Mist, Palette.Paper);

    private static BundleData.Emitter Splash(int id, float alpha) =>
        EmitterRecipe.Emitter(id, "ring", 0).Once(1).Living(0.3f, 0.45f).Fading(alpha, ease: "easeInQuad")
            .Colored(Palette.Paper, Palette.Mist);

    /// <summary>
    /// After "drop" and "near" x is 492, so "ring" starts a second row at y = 4 + 20 + 4 = 28.
    /// </summary>
    private static AtlasPage DrawPage() => new AtlasPage(512, 128)
        .Add("drop", 150, 8, sheet => Streak(sheet, 70, 3))
        .Add("near", 330, 20, sheet => Streak(sheet, 150, 9, blur: 2.5f))
        .Add("ring", 110, 40, sheet =>
        {
            // Must come before the disc: it flattens the radius of 52 to 15.6, which fits the 40
            // high place instead of being clipped.
            sheet.Canvas.Scale(1, 0.3f);
            sheet.Disc(52, (0.5f, 0), (0.75f, 0.2f), (0.92f, 1), (1, 0));
        })
        .Add("dot", 14, 14, sheet => sheet.Oval(0, 0, 5, 5, SKColors.White, 0.6f));

    /// <summary>A drop, blurred by its speed.</summary>
    private static void Streak(Sheet sheet, float half, float width, float blur = 0.4f)
    {
        using var shape = Shapes.Oval(0, 0, half, width / 2);
        // Clear at the tail and opaque at the right end, which leads the fall.
        sheet.Fill(shape, SKShader.CreateLinearGradient(new SKPoint(-half, 0), new SKPoint(half, 0),
            [SKColors.White.WithAlpha(0), SKColors.White.WithAlpha(120), SKColors.White], [0, 0.6f, 1], SKShaderTileMode.Clamp), blur);
    }
}
