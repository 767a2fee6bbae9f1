using SkiaSharp;
using Storvane.Host;

namespace Storvane.App;

/// <summary>Three small lights that breathe while the service is asked. Nothing else can be pressed meanwhile.</summary>
internal sealed class BusyIndicator : Control
{
    private const int Lights = 3;
    private static readonly Surface Plate = Theme.Panel with { Radius = 6 * Theme.Step };
    private static readonly SKPaint Paint = new() { IsAntialias = true };
    private float _time;

    public BusyIndicator()
    {
        TakesHits = true;
        Visible = false;
        FadeTime = Theme.Quick;
    }

    protected override bool GoBack() => true;

    protected override SKSize MeasureContent(SKSize room) => room;

    protected override void Tick(Input input, float seconds) => _time += seconds;

    protected override void DrawContent(SKCanvas canvas)
    {
        Plate.Draw(canvas, SKRect.Create(Box.MidX - 9 * Theme.Step, Box.MidY - 5 * Theme.Step, 18 * Theme.Step, 10 * Theme.Step));
        for (var i = 0; i < Lights; i++)
        {
            var glow = 0.5f + 0.5f * MathF.Sin(_time * 5 - i * 0.9f);
            Paint.Color = Theme.Amber.WithAlpha((byte)(90 + 165 * glow));
            canvas.DrawCircle(Box.MidX + (i - 1) * 4 * Theme.Step, Box.MidY, 6 + 3 * glow, Paint);
        }
    }
}
