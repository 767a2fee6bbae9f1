using SkiaSharp;

namespace Storvane.Samples.Story;

internal static class Points
{
    public static SKPoint Times(this SKPoint point, float factor) => new(point.X * factor, point.Y * factor);

    public static SKPoint Half(this SKPoint point) => point.Times(0.5f);
}
