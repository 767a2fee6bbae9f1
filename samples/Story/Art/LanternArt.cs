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

    /// <summary>Lanterns that stand in the grass on the hill until somebody lights them, 700×260.</summary>
    public static SKImage InGrass()
    {
        using var s = new Sheet(700, 260, 5);
        foreach (var (x, y, size) in new[] { (196f, 134f, 100f), (82, 144, 110), (142, 160, 136), (476, 106, 100), (600, 100, 108),
            (540, 126, 138), (346, 148, 122) })
        {
            s.Lantern(x, y, size, Palette.Paper.To(Palette.Rose, s.Between(0, 0.5f)), 0, hangs: false);
            for (var i = 0; i < 26; i++)
            {
                var (blade, foot) = (x + s.Between(-0.7f, 0.7f) * size, y + size * s.Between(0.72f, 0.86f));
                s.Line(blade, foot, blade + s.Between(-9, 9), foot - s.Between(18, 48), 3,
                    Palette.Leaf.To(i % 4 == 0 ? Palette.Cream : Palette.Deep, s.Between(0, 0.4f)));
            }
        }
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
