using SkiaSharp;
using Storvane.Studio;

namespace Storvane.App;

/// <summary>A stall at night: street lights far behind, a wooden machine with a lantern on either side.</summary>
internal static class CabinetArt
{
    private static readonly SKColor
        Wood = SKColor.Parse("#8A5238"), DarkWood = SKColor.Parse("#4A2A26"), LitWood = SKColor.Parse("#C98850"), Brass = SKColor.Parse("#E9B968");

    /// <summary>Wide enough for most windows; upright ones show its middle.</summary>
    public static SKImage Backdrop()
    {
        using var s = new Sheet(2280, 1280, 11);
        s.Rect(0, 0, 2280, 1280, 0, Palette.Night, Palette.Deep, Palette.Slate.To(Palette.Rose, .18f), Palette.Deep);
        for (var i = 0; i < 70; i++)
        {
            var far = s.Random.NextSingle();
            s.Glow(s.Between(0, 2280), s.Between(420, 900), s.Between(26, 90) * (1.3f - far), Palette.Amber.To(Palette.Rose, s.Between(0, .6f)), s.Between(.25f, .7f));
        }
        // The counter that the machine stands on.
        s.Rect(0, 965, 2280, 320, 0, Wood.To(Palette.Ink, .25f), DarkWood.To(Palette.Ink, .35f), Palette.Ink);
        s.Line(0, 966, 2280, 966, 5, LitWood.Fade(.7f), 1);
        s.Glow(1140, 1000, 620, Palette.Amber, .55f, .3f);
        s.Grain();
        return s.Snapshot();
    }

    /// <summary>The machine in front of its reels, 720×1280 units.</summary>
    public static SKImage Front()
    {
        const float scale = 1.5f;
        using var s = new Sheet((int)(720 * scale), (int)(1280 * scale), 12);
        s.Canvas.Scale(scale);
        s.Rect(50, 950, 620, 50, SKColors.Black.Fade(.5f), 20, 16);
        s.Rect(56, 300, 608, 680, 30, LitWood.To(Wood, .4f), Wood, DarkWood);
        s.Grain(.1f);
        foreach (var x in new[] { 170, 360, 550 })
            Window(s, x);
        return s.Snapshot();
    }

    private static void Window(Sheet s, float x)
    {
        using var frame = Shapes.Box(x - 94, 424, 188, 432, 16);
        s.Fill(frame, Brass);
        using var hole = Shapes.Box(x - 86, 432, 172, 416, 10);
        s.Fill(hole, SKShader.CreateColor(SKColors.Black), mode: SKBlendMode.Clear);
        s.Fill(hole, SKShader.CreateLinearGradient(new SKPoint(0, 432), new SKPoint(0, 848),
            [Palette.Ink.Fade(.75f), DarkWood.Fade(.2f), Palette.Amber.Fade(0), DarkWood.Fade(.2f), Palette.Ink.Fade(.8f)],
            [0, .22f, .5f, .78f, 1], SKShaderTileMode.Clamp));
    }
}
