/*
 * Describes a one-shot flash as five emitters that share one atlas page. Create hands StoryEffect
 * the page from DrawPage together with the recipes, and each recipe picks its picture by the name
 * under which DrawPage added it, so a name has to change in both places. The shapes are drawn in
 * white, and the recipes give them their colours.
 */
using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>A small burst of light that answers a tap. Place it where the tap was.</summary>
internal static class Burst
{
    /// <summary>
    /// Emitter 1 lists the other four by id in With, so a changed or added id has to be changed
    /// there too.
    /// </summary>
    public static StoryEffect Create() => new("burst", DrawPage(),
        EmitterRecipe.Emitter(1, "glow", 0).Once(1).Living(0.5f, 0.5f).AsLight().Colored(Palette.Cream, Palette.Amber)
            .Fading(0.8f, 0, 0.1f, "easeOutQuad").Sized((0.5f, 0.5f), (2.2f, 2.2f), "easeOutCubic").With(2, 3, 4, 5),
        EmitterRecipe.Emitter(2, "ring", 0).Once(1).Living(0.55f, 0.55f).Colored(Palette.Paper, Palette.Amber)
            .Fading(0.9f, 0, ease: "easeOutQuad").Sized((0.1f, 0.1f), (1.25f, 1.25f), "easeOutCubic"),
        EmitterRecipe.Emitter(3, "ray", 15).Once(12).FromRing(40).Living(0.45f, 0.55f).Travelling(150, 175, "easeOutCubic")
            .Colored(Palette.Cream, Palette.Amber).Fading(1, 0.6f).Sized((1.2f, 1.2f), (0, 0), "easeInCubic"),
        EmitterRecipe.Emitter(4, "star", 20).Once(9).FromRing(20).Living(0.6f, 1.1f).Travelling(120, 250, "easeOutCubic").Spinning(120)
            .Colored(Palette.Cream, Palette.Rose).Fading(1, 0, ease: "easeInCubic").Sized((0.5f, 1), (0.1f, 0.3f), "easeInQuad"),
        EmitterRecipe.Emitter(5, "dot", 0).Once(16).FromPoint(20, 360).Living(0.5f, 1).Travelling(80, 300, "easeOutQuart")
            .Colored(Palette.Amber, Palette.Ember).Fading(1, 0, ease: "easeInCubic").Sized((0.4f, 1), (0.1f, 0.3f)));

    /// <summary>
    /// Widths and gaps add up to 828 of 1024, so all five pictures share one row as tall as the
    /// ring. Add throws when a picture no longer fits or a name repeats.
    /// </summary>
    private static AtlasPage DrawPage() => new AtlasPage(1024, 512)
        .Add("ring", 400, 400, sheet => sheet.Disc(190, (0.6f, 0), (0.88f, 0.24f), (0.975f, 1), (1, 0)))
        .Add("glow", 256, 256, sheet => sheet.Disc(128, (0, 1), (0.4f, 0.35f), (1, 0)))
        .Add("star", 64, 64, sheet =>
        {
            using var star = Shapes.Star(30, 8);
            sheet.Fill(star, SKColors.White, 0.5f);
        })
        .Add("ray", 60, 14, sheet => sheet.Rect(-26, -4, 52, 8, SKColors.White, 4, 0.5f))
        .Add("dot", 24, 24, sheet => sheet.Oval(0, 0, 9, 9, SKColors.White, 0.5f));
}
