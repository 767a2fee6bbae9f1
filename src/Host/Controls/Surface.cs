using SkiaSharp;

namespace Storvane.Host;

/// <summary>A filled area behind a control: its colour, corners, hairline edge and soft shadow.</summary>
public sealed record Surface(SKColor Fill, float Radius = 0)
{
    private const float ShadowBlur = 14;
    private const float ShadowDrop = 6;

    private static readonly SKPaint FillPaint = new() { IsAntialias = true };
    private static readonly SKPaint EdgePaint = new() { IsAntialias = true, IsStroke = true };
    private static readonly SKRoundRect Outline = new();
    private static readonly SKPaint ShadowPaint = new()
    {
        IsAntialias = true,
        MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, ShadowBlur),
    };

    public SKColor Edge { get; init; }
    public float EdgeWidth { get; init; } = 1.5f;
    public bool Shadow { get; init; }

    /// <summary>Draws it; the opacity is for backgrounds that the reader made fainter.</summary>
    public void Draw(SKCanvas canvas, SKRect box, float opacity = 1)
    {
        if (opacity <= 0 || box.IsEmpty)
            return;
        var radius = Math.Min(Radius, Math.Min(box.Width, box.Height) / 2);
        if (Shadow)
        {
            // Only outside the box: a see-through panel must not get darker from its own shadow.
            canvas.Save();
            Outline.SetRect(box, radius, radius);
            canvas.ClipRoundRect(Outline, SKClipOperation.Difference, antialias: true);
            ShadowPaint.Color = Fade(new SKColor(0, 0, 0, 0x70), opacity);
            canvas.DrawRoundRect(SKRect.Create(box.Left, box.Top + ShadowDrop, box.Width, box.Height), radius, radius, ShadowPaint);
            canvas.Restore();
        }
        FillPaint.Color = Fade(Fill, opacity);
        canvas.DrawRoundRect(box, radius, radius, FillPaint);
        if (Edge.Alpha == 0)
            return;
        EdgePaint.Color = Fade(Edge, opacity);
        EdgePaint.StrokeWidth = EdgeWidth;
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

    private static SKColor Fade(SKColor color, float opacity) => color.WithAlpha((byte)(color.Alpha * Math.Min(opacity, 1)));
}
