using SkiaSharp;
using Storvane.Host;

namespace Storvane.Samples.Story;

/// <summary>The story's name in its languages over a night sky, and how far the making of its pictures has come.</summary>
internal sealed class TitleCard : Control
{
    private readonly Func<float> _progress;
    private readonly TextBlock[] _lines;
    private readonly SKShader _sky = SKShader.CreateLinearGradient(SKPoint.Empty, new SKPoint(0, Screen.UnitsHigh),
        [Theme.Night, Theme.Deep, Theme.Slate], SKShaderTileMode.Clamp);

    public TitleCard(string preparing, Func<float> progress)
    {
        _progress = progress;
        FadeTime = .4f;
        _lines =
        [
            new TextBlock("A Letter for\nLantern Hill", Theme.Title with { Size = 62, Align = TextAlign.Center }),
            new TextBlock("Письмо на Фонарный холм\nランタンの丘への手紙",
                Theme.Small with { Color = Theme.Cream, Align = TextAlign.Center, LineHeight = 1.7f }),
            new TextBlock(preparing, Theme.Small with { Align = TextAlign.Center })
        ];
    }

    protected override SKSize MeasureContent(SKSize room) => room;

    protected override void DrawContent(SKCanvas canvas)
    {
        using var paint = new SKPaint { IsAntialias = true, Shader = _sky };
        canvas.DrawRect(Box, paint);
        paint.Shader = null;
        var y = Box.Height * .32f;
        foreach (var line in _lines.Take(_progress() < 1 ? 3 : 2))
        {
            line.Draw(canvas, Box.MidX - line.Size.Width / 2, y);
            y += line.Size.Height + 5 * Theme.Step;
        }
        if (_progress() is var done and < 1)
        {
            var bar = new SKRect(Box.MidX - 150, y, Box.MidX + 150, y + 6);
            paint.Color = Theme.Slate;
            canvas.DrawRoundRect(bar, 3, 3, paint);
            paint.Color = Theme.Amber;
            canvas.DrawRoundRect(bar with { Right = bar.Left + bar.Width * done }, 3, 3, paint);
        }
    }
}
