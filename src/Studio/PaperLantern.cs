using SkiaSharp;

namespace Storvane.Studio;

/// <summary>Paper lanterns, the warm light of our pictures.</summary>
public static class PaperLantern
{
    /// <summary>One lantern with its ribs and rings; <paramref name="light"/> runs from 0 to 1.</summary>
    public static void Lantern(this Sheet s, float x, float y, float size, SKColor paper, float light, bool hangs = true)
    {
        float across = size * .5f, up = size * .56f;
        if (hangs)
            s.Line(x, y - up - size * .1f, x, y - up - size * 3.4f, Math.Max(1.5f, size * .018f), Palette.Ink.Fade(.8f));
        if (light > 0)
            s.Glow(x, y, size * 2.1f, Palette.Amber, .62f * light);

        SKPoint At(float right, float down) => new(x + across * right, y + up * down);
        using var belly = Shapes.Curve(true,
            At(-.52f, -1), At(.52f, -1), At(1, -.30f), At(1, .30f), At(.52f, 1), At(-.52f, 1), At(-1, .30f), At(-1, -.30f));
        var top = paper.To(Palette.Ink, .38f * (1 - light)).To(Palette.Amber, .55f * light);
        var heart = paper.To(Palette.Ink, .12f * (1 - light)).To(SKColors.White, .55f * light);
        var bottom = paper.To(Palette.Ink, .5f * (1 - light)).To(Palette.Ember, .5f * light);
        s.Fill(belly, 0, top, heart, heart.To(bottom, .35f), bottom);

        s.Canvas.Save();
        s.Canvas.ClipPath(belly, SKClipOperation.Intersect, true);
        for (var i = -4; i <= 4; i++)
        {
            var at = y + i * up * .23f;
            using var rib = Shapes.Curve(false, new(x - across * 1.1f, at - size * .02f),
                new(x, at + size * .035f), new(x + across * 1.1f, at - size * .02f));
            s.Stroke(rib, size * .012f, Palette.Ink.Fade(light > 0 ? .16f : .26f));
        }
        s.Oval(x - across * .55f, y - up * .2f, across * .22f, up * .6f, SKColors.White.Fade(.10f + .15f * light), size * .06f);
        if (light > 0)
            s.Glow(x, y + up * .25f, size * .55f, SKColors.White, .7f * light);
        s.Canvas.Restore();

        s.Rect(x - across * .5f, y - up - size * .06f, across, size * .09f, Palette.Ink, size * .03f);
        s.Rect(x - across * .5f, y + up - size * .03f, across, size * .09f, Palette.Ink, size * .03f);
        s.Line(x, y + up + size * .06f, x, y + up + size * .34f, size * .035f, Palette.Ember.To(Palette.Ink, .35f * (1 - light)));
    }
}
