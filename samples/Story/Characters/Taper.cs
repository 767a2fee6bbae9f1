using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>Lines of changing width, like brush strokes.</summary>
internal static class Taper
{
    /// <param name="width">The width at each share of the length, from 0 to 1.</param>
    public static SKPath Line(Func<float, float> width, params SKPoint[] through)
    {
        using var curve = Shapes.Curve(false, through);
        using var measure = new SKPathMeasure(curve);
        var (one, other) = (new List<SKPoint>(), new List<SKPoint>());
        const int steps = 40;
        for (var i = 0; i <= steps; i++)
        {
            if (!measure.GetPositionAndTangent(measure.Length * i / steps, out var place, out var way))
                continue;
            var across = new SKPoint(-way.Y, way.X).Times(width(i / (float)steps) / 2);
            one.Add(place + across);
            other.Add(place - across);
        }
        other.Reverse();
        return Shapes.Polygon([.. one, .. other]);
    }
}
