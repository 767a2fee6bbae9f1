using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>What a window wider than the story's canvas shows beside it: the scene again, mirrored, out of focus and dim.</summary>
internal sealed class SceneSides : IDisposable
{
    /// <summary>So few that nothing can be made out when they are stretched over the window.</summary>
    private const int Rows = 24;

    /// <summary>How far the scene's shadow falls on its sides, as a share of the height.</summary>
    private const float Shadow = 0.04f;

    private static readonly SKPaint Plain = new() { Color = Window.Background };
    private static readonly SKColorFilter Dim = SKColorFilter.CreateColorMatrix(
        [0.4f, 0, 0, 0, 0, 0, 0.4f, 0, 0, 0, 0, 0, 0.42f, 0, 0, 0, 0, 0, 1, 0]);

    private readonly SKPaint _paint = new() { ColorFilter = Dim };
    private RenderTarget? _small;

    /// <summary>Covers the sides of a canvas that holds the scene between them.</summary>
    public void Draw(SKCanvas canvas, int width, int height, float side)
    {
        if (side <= 0)
            return;
        canvas.DrawRect(0, 0, side, height, Plain);
        canvas.DrawRect(width - side, 0, side, height, Plain);
        var scene = SKRectI.Ceiling(new SKRect(side, 0, width - side, height), true);
        if (canvas.Surface is not { } surface || scene.Width < 1)
            return;

        Shrink(surface, scene);
        using var blurred = _small!.Image.ToShader(
            SKShaderTileMode.Mirror, SKShaderTileMode.Clamp, new SKSamplingOptions(SKCubicResampler.Mitchell),
            SKMatrix.CreateScaleTranslation(
                (float)scene.Width / _small.Width, (float)height / _small.Height, scene.Left, 0));
        _paint.Shader = blurred;
        canvas.DrawRect(0, 0, side, height, _paint);
        canvas.DrawRect(width - side, 0, side, height, _paint);
        DrawShadow(canvas, side, side - Shadow * height, height);
        DrawShadow(canvas, width - side, width - side + Shadow * height, height);
    }

    public void Dispose()
    {
        _paint.Dispose();
        _small?.Dispose();
    }

    private void Shrink(SKSurface surface, SKRectI scene)
    {
        var columns = Math.Max(1, Rows * scene.Width / scene.Height);
        if (_small?.Width != columns)
        {
            _small?.Dispose();
            _small = new RenderTarget(columns, Rows, "sides");
        }
        using var seen = surface.Snapshot(scene);
        _small.BeginDrawing().DrawImage(
            seen, new SKRect(0, 0, columns, Rows), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
    }

    private static void DrawShadow(SKCanvas canvas, float from, float to, int height)
    {
        using var fading = SKShader.CreateLinearGradient(
            new SKPoint(from, 0), new SKPoint(to, 0), [SKColors.Black.WithAlpha(110), SKColors.Black.WithAlpha(0)], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = fading };
        canvas.DrawRect(Math.Min(from, to), 0, Math.Abs(to - from), height, paint);
    }
}
