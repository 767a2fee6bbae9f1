using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>Lanterns alone, lit and unlit, and by the hundred.</summary>
internal static class LanternArt
{
    /// <summary>The lantern that Tomo mends, 1260×1460 with room for its glow and its string.</summary>
    public static SKImage Single(bool lit)
    {
        using var s = new Sheet(1260, 1460);
        s.Lantern(630, 830, 300, Palette.Paper, lit ? 1 : 0);
        return s.Snapshot();
    }

    /// <summary>A sky full of rising lanterns: far ones small and dim, near ones large.</summary>
    public static SKImage Rising(int seed, int count, float small, float large)
    {
        using var s = new Sheet(1400, 1900, seed);
        foreach (var depth in Enumerable.Range(0, count).Select(i => i / (float)count))
        {
            var size = small + (large - small) * depth * depth;
            s.Lantern(s.Between(60, 1340), s.Between(80, 1820), size,
                Palette.Paper.To(Palette.Rose, s.Between(0, 0.5f)), 0.65f + 0.35f * depth, hangs: false);
        }
        return s.Snapshot();
    }
}
