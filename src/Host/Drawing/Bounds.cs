using System.Numerics;

namespace Storvane.Host;

/// <summary>A box along the axes, y up.</summary>
public readonly record struct Bounds(Vector2 Min, Vector2 Max)
{
    public static Bounds OfSize(float width, float height) => new(Vector2.Zero, new Vector2(width, height));

    public static Bounds Around(ReadOnlySpan<Vector2> points)
    {
        if (points.IsEmpty)
            return default;
        Vector2 min = points[0], max = points[0];
        foreach (var point in points[1..])
        {
            min = Vector2.Min(min, point);
            max = Vector2.Max(max, point);
        }
        return new Bounds(min, max);
    }

    public Vector2 Centre => (Min + Max) / 2;
    public Vector2 Extents => Size / 2;
    public Vector2 Size => Max - Min;

    /// <summary>The lower and left edges belong to the box, the upper and right ones don't.</summary>
    public bool Contains(Vector2 point) => point.X >= Min.X && point.X < Max.X && point.Y >= Min.Y && point.Y < Max.Y;

    public Bounds Union(Bounds other) => new(Vector2.Min(Min, other.Min), Vector2.Max(Max, other.Max));

    /// <summary>The box around this one after a transform.</summary>
    public Bounds Transform(in Matrix3x2 matrix) => Around(
    [
        Vector2.Transform(Min, matrix), Vector2.Transform(Max, matrix),
        Vector2.Transform(new Vector2(Min.X, Max.Y), matrix), Vector2.Transform(new Vector2(Max.X, Min.Y), matrix)
    ]);
}
