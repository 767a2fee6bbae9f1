using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.App;

/// <summary>The picture of the loading screen: a house at night with one lit window, and a weathervane that turns with the wind.</summary>
internal sealed class NightPicture : Control
{
    private const int StarCount = 110;
    private const float HillsHigh = 300;

    /// <summary>Where the moon stands: a part of the width, and units from the top.</summary>
    private const float MoonAside = 0.74f, MoonDown = 210;

    private const float MoonRadius = 52;

    private static readonly SKColor FarHill = new(0x1B, 0x2E, 0x4B), NearHill = new(0x12, 0x1E, 0x35), House = new(0x0C, 0x15, 0x27);

    /// <summary>
    /// Everything that doesn't move. It is painted without the graphics card, which would first have to compile a shader for each kind of
    /// shape.
    /// </summary>
    private static SKImage? _still;

    private readonly SKPaint _paint = new() { IsAntialias = true };
    private readonly SKPath _vane = SKPath.ParseSvgPathData(
        "M-74 0 L-38 -14 L-38 -4 L34 -4 C50 -26 74 -32 96 -30 C82 -20 78 -8 80 0 C78 8 82 20 96 30 C74 32 50 26 34 4 L-38 4 L-38 14 Z");
    private readonly (Vector2 Place, float Size, float Phase)[] _stars;

    public NightPicture()
    {
        TakesHits = true;
        var random = new Random(7);
        _stars = [.. Enumerable.Range(0, StarCount).Select(_ => (
            new Vector2(random.NextSingle(), MathF.Pow(random.NextSingle(), 1.4f) * 0.56f),
            0.8f + 1.6f * MathF.Pow(random.NextSingle(), 3), random.NextSingle() * MathF.Tau))];
    }

    /// <summary>In seconds. It is the same for all pictures, so that two that lie over one another look like one.</summary>
    private static float Time => Environment.TickCount64 % 3_600_000 / 1000f;

    protected override SKSize MeasureContent(SKSize room) => room;

    protected override void DrawContent(SKCanvas canvas)
    {
        var scale = canvas.TotalMatrix.ScaleY;
        var pixels = new SKSizeI((int)MathF.Ceiling(Box.Width * scale), (int)MathF.Ceiling(Box.Height * scale));
        if (_still is null || _still.Width != pixels.Width || _still.Height != pixels.Height)
        {
            _still?.Dispose();
            _still = Paint(pixels, scale);
        }
        canvas.DrawImage(_still, Box, SKSamplingOptions.Default);
        canvas.Translate(Box.Left, Box.Top);
        DrawStars(canvas);
        DrawVane(canvas);
    }

    private SKImage Paint(SKSizeI pixels, float scale)
    {
        using var surface = SKSurface.Create(new SKImageInfo(pixels.Width, pixels.Height));
        var canvas = surface.Canvas;
        canvas.Scale(scale);
        var dusk = Gradient(0, Screen.UnitsHigh, Theme.Night, Theme.Deep, new SKColor(0x4A, 0x52, 0x6E));
        using (var sky = new SKPaint { IsDither = true, Shader = dusk })
            canvas.DrawRect(SKRect.Create(Box.Width, Box.Height), sky);
        DrawMoon(canvas, new SKPoint(Box.Width * MoonAside, MoonDown));
        DrawHill(canvas, FarHill, Box.Height - HillsHigh, 70, 0);
        canvas.Save();
        StandByTheHouse(canvas);
        DrawHouse(canvas);
        canvas.Restore();
        DrawHill(canvas, NearHill, Box.Height - HillsHigh + 90, 46, 2.1f);
        return surface.Snapshot();
    }

    private void StandByTheHouse(SKCanvas canvas) => canvas.Translate(Box.Width / 2, Box.Height - HillsHigh + 130);

    private void DrawStars(SKCanvas canvas)
    {
        var (moon, time) = (new Vector2(Box.Width * MoonAside, MoonDown), Time);
        foreach (var (place, size, phase) in _stars)
        {
            var at = new Vector2(place.X * Box.Width, place.Y * Box.Height);
            if (Vector2.Distance(at, moon) < MoonRadius + size)
                continue;
            _paint.Color = Theme.Paper.WithAlpha((byte)(120 + 90 * MathF.Sin(time * 0.8f + phase)));
            canvas.DrawCircle(at.X, at.Y, size, _paint);
        }
    }

    private void DrawMoon(SKCanvas canvas, SKPoint at)
    {
        Glow(canvas, at, 260, Theme.Cream.WithAlpha(0x60));
        _paint.Color = Theme.Cream;
        canvas.DrawCircle(at, MoonRadius, _paint);
    }

    private void DrawHill(SKCanvas canvas, SKColor color, float top, float height, float phase)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(0, Box.Height);
        for (var x = 0f; x <= Box.Width + 40; x += 40)
            builder.LineTo(x, top + height * MathF.Sin((x - Box.Width / 2) / 260 + phase));
        builder.LineTo(Box.Width + 40, Box.Height);
        using var hill = builder.Detach();
        _paint.Color = color;
        canvas.DrawPath(hill, _paint);
    }

    /// <summary>The origin is the middle of the house's lower edge.</summary>
    private void DrawHouse(SKCanvas canvas)
    {
        _paint.Color = House;
        canvas.DrawRect(-96, -150, 192, 190, _paint);
        canvas.DrawRect(46, -262, 30, 90, _paint);
        using (var builder = new SKPathBuilder())
        {
            builder.MoveTo(-124, -146);
            builder.LineTo(0, -258);
            builder.LineTo(124, -146);
            using var roof = builder.Detach();
            canvas.DrawPath(roof, _paint);
        }

        var window = new SKRect(-26, -112, 26, -50);
        Glow(canvas, new SKPoint(0, -80), 240, Theme.Amber.WithAlpha(0x6C));
        _paint.Color = Theme.Cream;
        canvas.DrawRoundRect(window, 4, 4, _paint);
        _paint.Color = House;
        canvas.DrawRect(-2, window.Top, 4, window.Height, _paint);
        canvas.DrawRect(window.Left, -84, window.Width, 4, _paint);

        canvas.DrawRect(-3, -372, 6, 120, _paint);
        canvas.DrawCircle(0, -374, 7, _paint);
    }

    private void DrawVane(SKCanvas canvas)
    {
        _paint.Color = House;
        StandByTheHouse(canvas);
        canvas.Translate(0, -346);
        // Seen from the side, a turn about the pole is a change of length.
        var time = Time;
        canvas.Scale(MathF.Cos(0.5f * MathF.Sin(time * 0.5f) + 0.35f * MathF.Sin(time * 1.3f + 1)), 1);
        canvas.DrawPath(_vane, _paint);
    }

    private static void Glow(SKCanvas canvas, SKPoint at, float radius, SKColor color)
    {
        using var shader = SKShader.CreateRadialGradient(
            at, radius, [color, color.WithAlpha((byte)(color.Alpha * 0.3f)), color.WithAlpha(0)], [0, 0.45f, 1], SKShaderTileMode.Clamp);
        using var light = new SKPaint { IsAntialias = true, IsDither = true, BlendMode = SKBlendMode.Plus, Shader = shader };
        canvas.DrawCircle(at, radius, light);
    }

    private static SKShader Gradient(float from, float to, params SKColor[] colors) =>
        SKShader.CreateLinearGradient(new SKPoint(0, from), new SKPoint(0, to), colors, SKShaderTileMode.Clamp);
}
