using SkiaSharp;

namespace Storvane.Studio;

/// <summary>A picture being drawn, in pixels from the top left, with the few brushes that all our pictures are made with.</summary>
public sealed class Sheet : IDisposable
{
    private readonly SKSurface _surface;

    public Sheet(int width, int height, int seed = 1)
    {
        (Width, Height, Random) = (width, height, new Random(seed));
        _surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        Canvas = _surface.Canvas;
        Canvas.Clear();
    }

    public int Width { get; }
    public int Height { get; }
    public SKCanvas Canvas { get; }

    /// <summary>Seeded, so that the picture comes out the same every time.</summary>
    public Random Random { get; }

    public float Between(float low, float high) => low + Random.NextSingle() * (high - low);

    public void Fill(SKPath shape, SKColor color, float blur = 0) => Fill(shape, SKShader.CreateColor(color), blur);

    /// <summary>A shape in colours that run from its top to its bottom.</summary>
    public void Fill(SKPath shape, float blur = 0, params SKColor[] down)
    {
        var box = shape.Bounds;
        Fill(shape, SKShader.CreateLinearGradient(new SKPoint(0, box.Top), new SKPoint(0, box.Bottom), down, SKShaderTileMode.Clamp), blur);
    }

    public void Fill(SKPath shape, SKShader shader, float blur = 0, SKBlendMode mode = SKBlendMode.SrcOver)
    {
        using var brush = Brush(blur);
        (brush.Shader, brush.BlendMode) = (shader, mode);
        Canvas.DrawPath(shape, brush);
        shader.Dispose();
    }

    public void Rect(float x, float y, float width, float height, SKColor color, float round = 0, float blur = 0)
    {
        using var shape = Shapes.Box(x, y, width, height, round);
        Fill(shape, color, blur);
    }

    public void Rect(float x, float y, float width, float height, float round, params SKColor[] down)
    {
        using var shape = Shapes.Box(x, y, width, height, round);
        Fill(shape, 0, down);
    }

    public void Oval(float x, float y, float across, float up, SKColor color, float blur = 0)
    {
        using var shape = Shapes.Oval(x, y, across, up);
        Fill(shape, color, blur);
    }

    public void Line(float x1, float y1, float x2, float y2, float width, SKColor color, float blur = 0)
    {
        using var pen = Pen(width, color, blur);
        Canvas.DrawLine(x1, y1, x2, y2, pen);
    }

    public void Stroke(SKPath line, float width, SKColor color, float blur = 0)
    {
        using var pen = Pen(width, color, blur);
        Canvas.DrawPath(line, pen);
    }

    /// <summary>Light that falls off softly and adds to what it falls on.</summary>
    public void Glow(float x, float y, float radius, SKColor color, float strength = 1, float flat = 1)
    {
        Canvas.Save();
        Canvas.Translate(x, y);
        Canvas.Scale(1, flat);
        using var shader = SKShader.CreateRadialGradient(SKPoint.Empty, radius,
            [color.Fade(strength), color.Fade(strength * 0.42f), color.Fade(strength * 0.12f), color.Fade(0)],
            [0, 0.22f, 0.55f, 1], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader, BlendMode = SKBlendMode.Screen };
        Canvas.DrawCircle(0, 0, radius, paint);
        Canvas.Restore();
    }

    /// <summary>A white disc around the middle, whose alpha is given from the centre, at 0, to the edge, at 1.</summary>
    public void Disc(float radius, params (float At, float Alpha)[] alphas)
    {
        using var disc = Shapes.Oval(0, 0, radius, radius);
        Fill(disc, SKShader.CreateRadialGradient(SKPoint.Empty, radius,
            [.. alphas.Select(stop => SKColors.White.Fade(stop.Alpha))], [.. alphas.Select(stop => stop.At)], SKShaderTileMode.Clamp));
    }

    /// <summary>A band of haze over the whole width.</summary>
    public void Haze(float top, float bottom, SKColor color, float strength)
    {
        using var shader = SKShader.CreateLinearGradient(new SKPoint(0, top), new SKPoint(0, bottom),
            [color.Fade(0), color.Fade(strength), color.Fade(0)], [0, 0.55f, 1], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader };
        Canvas.DrawRect(0, top, Width, bottom - top, paint);
    }

    /// <summary>Fine paper grain on what has been drawn, transparent parts stay transparent.</summary>
    public void Grain(float strength = 0.05f)
    {
        using var noise = SKShader.CreatePerlinNoiseFractalNoise(0.9f, 0.9f, 2, Random.Next(100));
        using var grey = SKColorFilter.CreateColorMatrix(
        [
            0.6f, 0.6f, 0.6f, 0, -0.4f,
            0.6f, 0.6f, 0.6f, 0, -0.4f,
            0.6f, 0.6f, 0.6f, 0, -0.4f,
            0, 0, 0, 0, strength
        ]);
        using var paint = new SKPaint { Shader = noise, ColorFilter = grey, BlendMode = SKBlendMode.SrcATop };
        Canvas.DrawRect(0, 0, Width, Height, paint);
    }

    public SKImage Snapshot() => _surface.Snapshot();

    public void Dispose() => _surface.Dispose();

    private static SKPaint Brush(float blur)
    {
        using var filter = blur > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur) : null;
        return new SKPaint { IsAntialias = true, MaskFilter = filter };
    }

    private static SKPaint Pen(float width, SKColor color, float blur)
    {
        var pen = Brush(blur);
        (pen.Style, pen.StrokeWidth, pen.Color) = (SKPaintStyle.Stroke, width, color);
        (pen.StrokeCap, pen.StrokeJoin) = (SKStrokeCap.Round, SKStrokeJoin.Round);
        return pen;
    }
}
