using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>A ring of light that spreads from each tap, over everything else.</summary>
public sealed class TapEffect : Control
{
    private const float Life = 0.45f;
    private const float Reach = 7 * Theme.Step;
    private static readonly SKPaint Paint = new() { IsAntialias = true, IsStroke = true };
    private readonly List<(Vector2 Middle, float Age)> _rings = [];

    public bool Enabled { get; set; } = true;

    internal int Count => _rings.Count;

    protected override SKSize MeasureContent(SKSize room) => default;

    protected override void Tick(Input input, float seconds)
    {
        for (var i = _rings.Count - 1; i >= 0; i--)
        {
            _rings[i] = _rings[i] with { Age = _rings[i].Age + seconds };
            if (_rings[i].Age >= Life)
                _rings.RemoveAt(i);
        }
        if (Enabled && input.WentDown)
            _rings.Add((Screen!.ToUnits(input.Pointer), 0));
    }

    protected override void DrawContent(SKCanvas canvas)
    {
        foreach (var (middle, age) in _rings)
        {
            var left = 1 - age / Life;
            Paint.Color = Theme.Cream.WithAlpha((byte)(0xC0 * left * left));
            Paint.StrokeWidth = 1 + 5 * left;
            canvas.DrawCircle(middle.X, middle.Y, Reach * (1 - left * left * left), Paint);
        }
    }
}
