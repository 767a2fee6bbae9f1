/*
 * Paints a rounded box in layers: shadow, fill, then edge. The two paints are shared by all
 * surfaces and are set just before each use, so no two draws may run at once.
 */
using SkiaSharp;

namespace Storvane.Host;

/// <summary>A filled area behind a control: its colour, corners, hairline edge and soft shadow.</summary>
public sealed record Surface(SKColor Fill, float Radius = 0)
{
    private static readonly SKPaint FillPaint = new() { IsAntialias = true };
    private static readonly SKPaint EdgePaint = new() { IsAntialias = true, IsStroke = true };

    public SKColor Edge { get; init; }
    public float EdgeWidth { get; init; } = 1.5f;
    public bool HasShadow { get; init; }

    /// <param name="opacity">For backgrounds that the reader made fainter.</param>
    public void Draw(SKCanvas canvas, SKRect box, float opacity = 1)
    {
        if (opacity <= 0 || box.IsEmpty)
            return;
        // Half the shorter side is the largest radius that fits: 72 on a box of 40 by 40 becomes
        // 20, a circle.
        var radius = Math.Min(Radius, Math.Min(box.Width, box.Height) / 2);
        if (HasShadow)
            Shadow.Draw(canvas, box, radius, opacity);
        FillPaint.Color = Fade(Fill, opacity);
        canvas.DrawRoundRect(box, radius, radius, FillPaint);
        if (Edge.Alpha == 0)
            return;
        EdgePaint.Color = Fade(Edge, opacity);
        EdgePaint.StrokeWidth = EdgeWidth;
        // A stroke lies half on each side of its path, so the path moves in by half the width to
        // keep the edge within the box.
        box.Inflate(-EdgeWidth / 2, -EdgeWidth / 2);
        canvas.DrawRoundRect(box, radius - EdgeWidth / 2, radius - EdgeWidth / 2, EdgePaint);
    }

    /// <summary>Lays one more colour over the same shape.</summary>
    public void Tint(SKCanvas canvas, SKRect box, SKColor color)
    {
        var radius = Math.Min(Radius, Math.Min(box.Width, box.Height) / 2);
        FillPaint.Color = color;
        canvas.DrawRoundRect(box, radius, radius, FillPaint);
    }

    /// <summary>
    /// Scales the colour's own alpha, so 0x60 at half opacity becomes 0x30.
    /// </summary>
    private static SKColor Fade(SKColor color, float opacity) => color.WithAlpha((byte)(color.Alpha * Math.Min(opacity, 1)));
}
