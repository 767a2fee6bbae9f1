using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>Hands seen from the back, built from a palm and fingers. Sizes are for a hand of about 165 pixels.</summary>
internal static class Hand
{
    /// <summary>Hanging at ease, the fingers a little bent.</summary>
    /// <param name="thumb">1 for a thumb on the right, −1 on the left.</param>
    public static void DrawRelaxed(Form form, SKPoint wrist, float thumb, SKColor skin, SKColor shade, float size = 1)
    {
        SKPoint At(float x, float y) => wrist + new SKPoint(x * thumb * size, y * size);
        (SKPoint[] Line, float Width)[] fingers =
        [
            ([At(-19, 66), At(-22, 92), At(-15, 114)], 14),
            ([At(-8, 72), At(-9, 106), At(-1, 134)], 16),
            ([At(5, 73), At(7, 110), At(14, 139)], 16.5f),
            ([At(18, 68), At(22, 100), At(26, 126)], 16),
        ];
        var whole = Shapes.Curve(true, At(-18, -14), At(18, -14), At(21, 16), At(27, 50), At(24, 80), At(-4, 86),
            At(-25, 76), At(-27, 48), At(-21, 16));
        foreach (var (line, width) in fingers)
            whole = Join(whole, Finger(line, width * size));
        form.Fill(whole, skin, shade, 8, 2.5f, 6);
        whole.Dispose();

        for (var i = 0; i < 3; i++)
        {
            SKPoint Between(int point, float down) =>
                (fingers[i].Line[point] + fingers[i + 1].Line[point]).Half() + new SKPoint(0, down * size);
            using var gap = Taper.Line(t => (1 + 2.2f * t) * size, Between(0, 12), Between(1, 0), Between(2, 2));
            form.Sheet.Fill(gap, shade.To(Palette.Ink, 0.1f).Fade(0.8f), 0.6f);
        }
        using var ball = Finger([At(14, 14), At(30, 42), At(34, 66), At(31, 86)], 17 * size);
        form.Fill(ball, skin, shade, 5, 2, 4);
        form.Sheet.Oval(At(12, 20).X, At(12, 20).Y, 11 * size, 20 * size, skin, 5);
    }

    /// <summary>Spread out to greet, with the palm in sight. It hangs too; the arm raises it.</summary>
    /// <param name="thumb">1 for a thumb on the right, −1 on the left.</param>
    public static void DrawOpen(Form form, SKPoint wrist, float thumb, SKColor skin, SKColor shade, float size = 1)
    {
        DrawSpread(form, wrist, thumb, skin, shade, size);
        SKPoint At(float x, float y) => wrist + new SKPoint(x * thumb * size, y * size);
        foreach (var fold in new[] { new[] { At(-24, 56), At(-4, 48), At(18, 60) }, [At(12, 14), At(3, 34), At(14, 54)] })
        {
            using var line = Shapes.Curve(false, fold);
            form.Sheet.Stroke(line, 2.4f * size, shade.Fade(0.75f), 0.8f);
        }
    }

    /// <summary>Spread out, seen from the back.</summary>
    /// <param name="thumb">1 for a thumb on the right, −1 on the left.</param>
    public static void DrawSpread(Form form, SKPoint wrist, float thumb, SKColor skin, SKColor shade, float size = 1)
    {
        SKPoint At(float x, float y) => wrist + new SKPoint(x * thumb * size, y * size);
        (SKPoint[] Line, float Width)[] fingers =
        [
            ([At(-26, 70), At(-38, 102), At(-45, 124)], 16.5f),
            ([At(-11, 78), At(-16, 118), At(-19, 148)], 18.5f),
            ([At(6, 80), At(8, 124), At(8, 156)], 19),
            ([At(21, 74), At(30, 114), At(35, 142)], 18.5f),
            ([At(18, 26), At(46, 52), At(60, 80)], 20),
        ];
        var whole = Shapes.Curve(true, At(-20, -14), At(20, -14), At(30, 26), At(32, 74), At(2, 90), At(-34, 74), At(-31, 26));
        foreach (var (line, width) in fingers)
            whole = Join(whole, Finger(line, width * size));
        form.Fill(whole, skin, shade, 8, 3, 5);
        whole.Dispose();
    }

    /// <summary>Closed around something, the fingers in sight. It hangs too; the arm raises it.</summary>
    /// <param name="thumb">1 for a thumb on the right, −1 on the left.</param>
    public static void DrawFist(Form form, SKPoint wrist, float thumb, SKColor skin, SKColor shade, float size = 1)
    {
        SKPoint At(float x, float y) => wrist + new SKPoint(x * thumb * size, y * size);
        using (var palm = Shapes.Curve(true, At(-20, -14), At(20, -14), At(32, 24), At(36, 58), At(28, 80), At(-28, 80), At(-36, 56),
            At(-30, 24)))
            form.Fill(palm, skin, shade, 8, 2.5f, 6);
        foreach (var x in new[] { -26f, -9, 9, 26 })
        {
            using var finger = Finger([At(x, 84), At(x, 66), At(x * 0.92f, 46)], 20 * size);
            form.Fill(finger, skin, shade, 6, 2, 3);
        }
        using var across = Finger([At(32, 22), At(24, 42), At(2, 52)], 21 * size);
        form.Fill(across, skin, shade, 6, 2, 3);
    }

    private static SKPath Join(SKPath one, SKPath other)
    {
        using (one)
        using (other)
            return one.Op(other, SKPathOp.Union);
    }

    /// <summary>A little thinner towards its round tip.</summary>
    private static SKPath Finger(SKPoint[] line, float width)
    {
        var tip = Shapes.Oval(line[^1].X, line[^1].Y, width * 0.41f, width * 0.41f);
        return Join(Taper.Line(t => width * (1 - 0.18f * t), line), tip);
    }
}
