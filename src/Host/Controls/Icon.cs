using SkiaSharp;

namespace Storvane.Host;

/// <summary>A small line drawing on a grid of 24 by 24.</summary>
public sealed class Icon : Control
{
    private const float Grid = 24;
    private static readonly SKPaint Paint = new()
    {
        IsAntialias = true,
        IsStroke = true,
        StrokeWidth = 2,
        StrokeCap = SKStrokeCap.Round,
        StrokeJoin = SKStrokeJoin.Round,
    };

    private readonly SKPath _path;

    public Icon(string drawing, SKColor color, float size = 5 * Theme.Step)
    {
        _path = SKPath.ParseSvgPathData(drawing) ?? throw new ArgumentException("No path: " + drawing, nameof(drawing));
        Color = color;
        Width = Height = size;
        Horizontal = Vertical = Align.Center;
    }

    public SKColor Color { get; set; }

    /// <summary>Whether the shapes are filled, not only drawn along their edge.</summary>
    public bool Filled { get; set; }

    protected override SKSize MeasureContent(SKSize room) => default;

    protected override void DrawContent(SKCanvas canvas)
    {
        canvas.Translate(Box.Left, Box.Top);
        canvas.Scale(Box.Width / Grid, Box.Height / Grid);
        Paint.Color = Color;
        Paint.Style = Filled ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Stroke;
        canvas.DrawPath(_path, Paint);
    }
}
