/*
 * Paints a vertical gradient over the whole canvas and nine soft lights on top; Night and Dawn
 * only choose the colours for Paint. Nothing is random, so the same size gives the same scene.
 */
using SkiaSharp;

namespace Storvane.Tests;

/// <summary>Plain scenes to judge the interface on: one dark, one light.</summary>
internal static class Backdrop
{
    public static void Night(SKCanvas canvas, int width, int height) =>
        Paint(canvas, width, height, new SKColor(0x14, 0x21, 0x3A), new SKColor(0x35, 0x50, 0x6F), new SKColor(0xF4, 0xA6, 0x4A));

    public static void Dawn(SKCanvas canvas, int width, int height) =>
        Paint(canvas, width, height, new SKColor(0xF7, 0xCF, 0xD2), new SKColor(0xFF, 0xF3, 0xE2), new SKColor(0xE9, 0xA0, 0xA6));

    private static void Paint(SKCanvas canvas, int width, int height, SKColor top, SKColor bottom, SKColor light)
    {
        using var sky = new SKPaint();
        sky.Shader = SKShader.CreateLinearGradient(default, new SKPoint(0, height), [top, bottom], SKShaderTileMode.Clamp);
        canvas.DrawPaint(sky);
        using var glow = new SKPaint { IsAntialias = true };
        for (var i = 0; i < 9; i++)
        {
            // The remainders scatter the lights but keep their centres inside: across from 0 to 1,
            // down from 0.1 to 0.9. For i = 4, 1.48 becomes 0.48 of the width, and 0.92 becomes
            // 0.12, plus 0.1 is 0.22 of the height.
            var middle = new SKPoint(width * (i * 0.37f % 1), height * (0.1f + i * 0.23f % 0.8f));
            glow.Shader = SKShader.CreateRadialGradient(middle, height * 0.12f, [light, light.WithAlpha(0)], SKShaderTileMode.Clamp);
            canvas.DrawCircle(middle, height * 0.12f, glow);
        }
    }
}
