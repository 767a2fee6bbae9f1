using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player.Tests;

/// <summary>Small pictures drawn for the tests, and sheets to look at many at once.</summary>
internal static class Art
{
    private static readonly SKColor
        Night = new(0x14, 0x21, 0x3A), Slate = new(0x35, 0x50, 0x6F), Amber = new(0xF4, 0xA6, 0x4A), Cream = new(0xFF, 0xD9, 0xA0),
        Rose = new(0xE9, 0xA0, 0xA6), Leaf = new(0x5E, 0x7F, 0x73), Ember = new(0xE2, 0x64, 0x3C), Skin = new(0xF2, 0xC6, 0xA5);

    /// <summary>A hill at dusk, 270×480.</summary>
    public static Texture Hill() => Draw(270, 480, canvas =>
    {
        Fill(canvas, new SKRect(0, 0, 270, 480), Night, Rose);
        Circle(canvas, 190, 250, 34, Cream);
        for (var i = 0; i < 4; i++)
            Circle(canvas, 40 + i % 2 * 190, 620 + i * 45, 290, Blend(Slate, Night, i / 3f));
        for (var i = 0; i < 14; i++)
            Circle(canvas, 17 + i * 71 % 250, 370 + i * 37 % 90, 3, Amber);
    });

    /// <summary>A warm room, 270×480.</summary>
    public static Texture Room() => Draw(270, 480, canvas =>
    {
        Fill(canvas, new SKRect(0, 0, 270, 480), new SKColor(0x5A, 0x36, 0x2C), Ember);
        canvas.DrawRect(0, 380, 270, 100, Paint(new SKColor(0x3A, 0x26, 0x26)));
        canvas.DrawRoundRect(60, 90, 150, 170, 8, 8, Paint(Cream));
        canvas.DrawRect(130, 90, 10, 170, Paint(new SKColor(0x5A, 0x36, 0x2C)));
        canvas.DrawRect(60, 170, 150, 10, Paint(new SKColor(0x5A, 0x36, 0x2C)));
    });

    /// <summary>Someone standing, 120×300, with nothing around.</summary>
    public static Texture Person() => Draw(120, 300, canvas =>
    {
        canvas.DrawRoundRect(20, 110, 80, 230, 34, 34, Paint(Slate));
        canvas.DrawRoundRect(28, 100, 64, 26, 13, 13, Paint(Cream));
        Circle(canvas, 60, 62, 44, new SKColor(0x23, 0x42, 0x4A));
        Circle(canvas, 64, 72, 32, Skin);
        Circle(canvas, 56, 72, 3, Night);
        Circle(canvas, 80, 72, 3, Night);
        canvas.DrawRect(58, 140, 4, 150, Paint(Amber));
    });

    /// <summary>A mask: dark in the middle, light at the edges.</summary>
    public static Texture Rays() => Draw(64, 64, canvas =>
    {
        using var shader = SKShader.CreateRadialGradient(new SKPoint(32, 32), 44, [SKColors.Black, SKColors.White], SKShaderTileMode.Clamp);
        canvas.DrawPaint(new SKPaint { Shader = shader });
    });

    public static Texture Draw(int width, int height, Action<SKCanvas> draw)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        draw(surface.Canvas);
        return new Texture(surface.Snapshot());
    }

    /// <summary>Puts pictures side by side, in rows, each with its name below.</summary>
    public static Texture Sheet(int columns, params (string Name, Texture Picture)[] cells)
    {
        const int gap = 10, label = 24;
        var (width, height) = (cells.Max(cell => cell.Picture.Width) + gap, cells.Max(cell => cell.Picture.Height) + label);
        var rows = (cells.Length + columns - 1) / columns;
        return Draw(columns * width + gap, rows * height + gap, canvas =>
        {
            canvas.Clear(new SKColor(0x20, 0x24, 0x2E));
            for (var i = 0; i < cells.Length; i++)
            {
                var (x, y) = (gap + i % columns * width, gap + i / columns * height);
                canvas.DrawImage(cells[i].Picture.Image, x, y, SKSamplingOptions.Default);
                using var name = new TextBlock(cells[i].Name, new TextStyle(14) { Markup = false });
                name.Draw(canvas, x, y + cells[i].Picture.Height + 1);
            }
        });
    }

    private static void Circle(SKCanvas canvas, float x, float y, float radius, SKColor color) =>
        canvas.DrawCircle(x, y, radius, Paint(color));

    private static void Fill(SKCanvas canvas, SKRect area, SKColor top, SKColor bottom)
    {
        using var shader = SKShader.CreateLinearGradient(
            new SKPoint(0, area.Top), new SKPoint(0, area.Bottom), [top, bottom], SKShaderTileMode.Clamp);
        canvas.DrawRect(area, new SKPaint { Shader = shader });
    }

    private static SKPaint Paint(SKColor color) => new() { Color = color, IsAntialias = true };

    private static SKColor Blend(SKColor a, SKColor b, float t) => new(
        (byte)float.Lerp(a.Red, b.Red, t), (byte)float.Lerp(a.Green, b.Green, t), (byte)float.Lerp(a.Blue, b.Blue, t));
}
