using SkiaSharp;

namespace Storvane.Studio;

/// <summary>Outlines that pictures are cut from.</summary>
public static class Shapes
{
    public static SKPath Box(float x, float y, float width, float height, float round = 0)
    {
        using var builder = new SKPathBuilder();
        builder.AddRoundRect(new SKRoundRect(new SKRect(x, y, x + width, y + height), round));
        return builder.Detach();
    }

    public static SKPath Oval(float x, float y, float across, float up)
    {
        using var builder = new SKPathBuilder();
        builder.AddOval(new SKRect(x - across, y - up, x + across, y + up));
        return builder.Detach();
    }

    public static SKPath Polygon(params SKPoint[] points)
    {
        using var builder = new SKPathBuilder();
        builder.AddPoly(points, true);
        return builder.Detach();
    }

    /// <summary>A soft outline through the points, closed or open.</summary>
    public static SKPath Curve(bool closed, params SKPoint[] points)
    {
        using var builder = new SKPathBuilder();
        var count = points.Length;
        SKPoint At(int i) => closed ? points[(i + count) % count] : points[Math.Clamp(i, 0, count - 1)];
        builder.MoveTo(points[0]);
        for (var i = 0; i < (closed ? count : count - 1); i++)
        {
            SKPoint before = At(i - 1), from = At(i), to = At(i + 1), after = At(i + 2);
            builder.CubicTo(from.X + (to.X - before.X) / 6, from.Y + (to.Y - before.Y) / 6,
                to.X - (after.X - from.X) / 6, to.Y - (after.Y - from.Y) / 6, to.X, to.Y);
        }
        if (closed)
            builder.Close();
        return builder.Detach();
    }

    /// <summary>Land from a soft horizon down to the bottom.</summary>
    public static SKPath Land(float width, float bottom, params SKPoint[] horizon)
    {
        using var ridge = Curve(false, horizon);
        using var builder = new SKPathBuilder();
        builder.AddPath(ridge);
        builder.LineTo(width, bottom);
        builder.LineTo(0, bottom);
        builder.Close();
        return builder.Detach();
    }

    /// <summary>Four points with soft sides between them.</summary>
    public static SKPath Star(float outer, float inner)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(outer, 0);
        for (var i = 1; i <= 4; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 2);
            var (middleSin, middleCos) = MathF.SinCos((i - 0.5f) * MathF.PI / 2);
            builder.QuadTo(inner * 0.5f * middleCos, inner * 0.5f * middleSin, outer * cos, outer * sin);
        }
        builder.Close();
        return builder.Detach();
    }
}
