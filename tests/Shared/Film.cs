using SkiaSharp;
using Storvane.Samples.Story;

namespace Storvane.Tests;

/// <summary>Short films to play: a colour above, another below, and after a moment the reverse.</summary>
internal static class Film
{
    public static byte[] Make(SKColor above, SKColor below, int width = 90, int height = 50, double seconds = 2)
    {
        var count = (int)(seconds * 30);
        return MotionFile.Write(width, height, 30, count, index =>
        {
            using var surface = SKSurface.Create(new SKImageInfo(width, height));
            var (top, bottom) = index < count / 2 ? (above, below) : (below, above);
            using var paint = new SKPaint { Color = bottom };
            surface.Canvas.Clear(top);
            surface.Canvas.DrawRect(0, height / 2, width, height, paint);
            return surface.Snapshot();
        });
    }

    /// <summary>Whether two colours are the same but for what a film's compression does to them.</summary>
    public static bool Alike(SKColor a, SKColor b) =>
        Math.Abs(a.Red - b.Red) < 12 && Math.Abs(a.Green - b.Green) < 12 && Math.Abs(a.Blue - b.Blue) < 12;
}
