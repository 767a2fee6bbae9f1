using SkiaSharp;
using Storvane.Host;

namespace Storvane.App;

/// <summary>
/// A light that moves along the upper edge, where it covers no text, while the reader waits for the service. It blocks all other controls.
/// </summary>
internal sealed class BusyIndicator : Control
{
    /// <summary>The light's length in widths of the window, and how often it crosses the window in a second.</summary>
    private const float LightLength = 0.4f, Speed = 0.8f;

    private static readonly SKPaint Track = new() { Color = Theme.Night.WithAlpha(0xC0) };
    private static readonly SKPaint Light = new()
    {
        Shader = SKShader.CreateLinearGradient(
            default, new SKPoint(1, 0), [Theme.Amber.WithAlpha(0), Theme.Amber, Theme.Cream, Theme.Amber, Theme.Amber.WithAlpha(0)],
            SKShaderTileMode.Decal),
    };

    private float _time;

    public BusyIndicator()
    {
        TakesHits = true;
        Visible = false;
        FadeTime = Theme.Quick;
    }

    protected override bool GoBack() => true;

    protected override SKSize MeasureContent(SKSize room) => room;

    protected override void OnShown(bool shown) => _time = shown ? 0 : _time;

    protected override void Tick(Input input, float seconds) => _time += seconds;

    protected override void DrawContent(SKCanvas canvas)
    {
        canvas.Translate(Box.Left, Box.Top);
        canvas.Scale(Box.Width, Theme.Step);
        canvas.DrawRect(0, 0, 1, 1, Track);
        var middle = 0.5f - 0.5f * MathF.Cos(_time * Speed * MathF.PI);
        canvas.Translate(middle - LightLength / 2, 0);
        canvas.Scale(LightLength, 1);
        canvas.DrawRect(0, 0, 1, 1, Light);
    }
}
