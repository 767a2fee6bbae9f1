using SkiaSharp;
using Storvane.Studio;

namespace Storvane.App;

/// <summary>The treasure of a win.</summary>
internal static class ChestArt
{
    public static SKImage Rays()
    {
        using var s = new Sheet(900, 900);
        s.Glow(450, 450, 440, Palette.Amber, .7f);
        return s.Snapshot();
    }

    /// <summary>440×360 units.</summary>
    public static SKImage Chest(bool open)
    {
        using var s = new Sheet(660, 540, 21);
        s.Canvas.Scale(1.5f);
        s.Rect(40, open ? 170 : 60, 360, open ? 180 : 290, 24, SKColor.Parse("#C98850"), SKColor.Parse("#6A3A2C"));
        return s.Snapshot();
    }
}
