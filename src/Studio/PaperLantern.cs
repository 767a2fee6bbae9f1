using SkiaSharp;

namespace Storvane.Studio;

/// <summary>Paper lanterns, the warm light of our pictures.</summary>
public static class PaperLantern
{
    /// <summary>One lantern with its ribs and rings; <paramref name="light"/> runs from 0 to 1.</summary>
    public static void Lantern(this Sheet s, float x, float y, float size, SKColor paper, float light, bool hangs = true)
    {
        float across = size * 0.5f, up = size * 0.56f;
        if (hangs)
            s.Line(x, y - up - size * 0.1f, x, y - up - size * 3.4f, Math.Max(1.5f, size * 0.018f), Palette.Ink.Fade(0.8f));
        if (light > 0)
            s.Glow(x, y, size * 2.1f, Palette.Amber, 0.62f * light);

        SKPoint At(float right, float down) => new(x + across * right, y + up * down);
        using var belly = Shapes.Curve(true,
            At(-0.52f, -1), At(0.52f, -1), At(1, -0.30f), At(1, 0.30f), At(0.52f, 1), At(-0.52f, 1), At(-1, 0.30f), At(-1, -0.30f));
        var top = paper.To(Palette.Ink, 0.38f * (1 - light)).To(Palette.Amber, 0.8f * light);
        var heart = paper.To(Palette.Ink, 0.12f * (1 - light)).To(Palette.Cream, 0.75f * light);
        var bottom = paper.To(Palette.Ink, 0.5f * (1 - light)).To(Palette.Ember.To(Palette.Amber, 0.35f), 0.75f * light);
        s.Fill(belly, 0, top, heart, heart.To(bottom, 0.35f), bottom);

        s.Canvas.Save();
        s.Canvas.ClipPath(belly, SKClipOperation.Intersect, true);
        for (var i = -4; i <= 4; i++)
        {
            var at = y + i * up * 0.23f;
            using var rib = Shapes.Curve(false, new(x - across * 1.1f, at - size * 0.02f),
                new(x, at + size * 0.035f), new(x + across * 1.1f, at - size * 0.02f));
            s.Stroke(rib, size * 0.012f, Palette.Ink.Fade(light > 0 ? 0.16f : 0.26f));
        }
        s.Oval(x - across * 0.55f, y - up * 0.2f, across * 0.22f, up * 0.6f, SKColors.White.Fade(0.10f + 0.15f * light), size * 0.06f);
        if (light > 0)
            s.Glow(x, y + up * 0.2f, size * 0.6f, Palette.Cream.To(SKColors.White, 0.4f), 0.9f * light);
        s.Canvas.Restore();

        s.Rect(x - across * 0.5f, y - up - size * 0.06f, across, size * 0.09f, Palette.Ink, size * 0.03f);
        s.Rect(x - across * 0.5f, y + up - size * 0.03f, across, size * 0.09f, Palette.Ink, size * 0.03f);
        s.Line(x, y + up + size * 0.06f, x, y + up + size * 0.34f, size * 0.035f, Palette.Ember.To(Palette.Ink, 0.35f * (1 - light)));
    }
}
