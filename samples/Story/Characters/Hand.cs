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
        SKPoint[][] fingers =
        [
            [At(-24, 70), At(-27, 100), At(-18, 124)],
            [At(-10, 76), At(-11, 114), At(-1, 142)],
            [At(6, 76), At(8, 116), At(17, 143)],
            [At(21, 70), At(26, 106), At(33, 130)],
        ];
        var whole = Shapes.Curve(true, At(-21, -14), At(21, -14), At(26, 20), At(32, 58), At(28, 84),
            At(-30, 80), At(-33, 56), At(-26, 20));
        foreach (var (i, line) in fingers.Index())
            whole = Join(whole, Finger(line, (i == 0 ? 16.5f : 18.5f) * size));
        form.Fill(whole, skin, shade, 9, 3, 6);
        whole.Dispose();

        for (var i = 0; i < 3; i++)
        {
            SKPoint Between(int point, float down) => (fingers[i][point] + fingers[i + 1][point]).Half() + new SKPoint(0, down * size);
            using var gap = Shapes.Curve(false, Between(0, 14), Between(1, 0), Between(2, 2));
            form.Sheet.Stroke(gap, 2.6f * size, shade.To(Palette.Ink, .12f).Fade(.85f), .7f);
        }
        using var ball = Finger([At(20, 22), At(36, 50), At(39, 82), At(34, 100)], 19 * size);
        form.Fill(ball, skin, shade, 5, 2.5f, 4);
        form.Sheet.Oval(At(18, 24).X, At(18, 24).Y, 12 * size, 18 * size, skin, 5);
    }

    /// <summary>Spread out to greet, with the palm in sight. It hangs too; the arm raises it.</summary>
    /// <param name="thumb">1 for a thumb on the right, −1 on the left.</param>
    public static void DrawOpen(Form form, SKPoint wrist, float thumb, SKColor skin, SKColor shade, float size = 1)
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
        foreach (var fold in new[] { new[] { At(-24, 56), At(-4, 48), At(18, 60) }, [At(12, 14), At(3, 34), At(14, 54)] })
        {
            using var line = Shapes.Curve(false, fold);
            form.Sheet.Stroke(line, 2.4f * size, shade.Fade(.75f), .8f);
        }
    }

    private static SKPath Join(SKPath one, SKPath other)
    {
        using (one)
        using (other)
            return one.Op(other, SKPathOp.Union);
    }

    private static SKPath Finger(SKPoint[] line, float width)
    {
        using var curve = Shapes.Curve(false, line);
        using var paint = new SKPaint
        {
            Style = SKPaintStyle.Stroke, StrokeWidth = width, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round
        };
        return paint.GetFillPath(curve) ?? throw new InvalidOperationException("A finger needs a length.");
    }
}
