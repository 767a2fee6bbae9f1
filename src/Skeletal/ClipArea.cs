using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>
/// A polygon that lets through only what lies inside it. Corners carry their texture coordinate in z and w, so that cutting an
/// edge cuts the picture too.
/// </summary>
internal sealed class ClipArea
{
    /// <summary>Three corners a piece, counter-clockwise.</summary>
    private readonly List<Vector2> _pieces = [];

    private List<Vector4> _shape = [];
    private List<Vector4> _cut = [];

    public void SetOutline(ReadOnlySpan<Vector2> outline)
    {
        _pieces.Clear();
        var rest = new List<Vector2>();
        rest.AddRange(outline);
        if (Turning(rest) < 0)
            rest.Reverse();
        while (rest.Count >= 3)
        {
            var ear = FindEar(rest);
            _pieces.AddRange([rest[(ear + rest.Count - 1) % rest.Count], rest[ear], rest[(ear + 1) % rest.Count]]);
            rest.RemoveAt(ear);
        }
    }

    /// <summary>Adds what is left of a triangle, as triangles.</summary>
    public void Cut(Vector4 a, Vector4 b, Vector4 c, List<Vector4> left)
    {
        for (var piece = 0; piece < _pieces.Count; piece += 3)
        {
            _shape.Clear();
            _shape.AddRange([a, b, c]);
            for (var edge = 0; edge < 3; edge++)
                CutBehind(_pieces[piece + edge], _pieces[piece + (edge + 1) % 3]);
            for (var i = 2; i < _shape.Count; i++)
                left.AddRange([_shape[0], _shape[i - 1], _shape[i]]);
        }
    }

    /// <summary>Keeps of the shape what lies left of the way from one point to another.</summary>
    private void CutBehind(Vector2 from, Vector2 to)
    {
        _cut.Clear();
        for (var i = 0; i < _shape.Count; i++)
        {
            var (here, next) = (_shape[i], _shape[(i + 1) % _shape.Count]);
            var (side, nextSide) = (Side(from, to, here.AsVector2()), Side(from, to, next.AsVector2()));
            if (side >= 0)
                _cut.Add(here);
            if (side >= 0 != nextSide >= 0)
                _cut.Add(Vector4.Lerp(here, next, side / (side - nextSide)));
        }
        (_shape, _cut) = (_cut, _shape);
    }

    /// <summary>A corner that can be cut off without cutting into the rest; any, when the outline crosses itself.</summary>
    private static int FindEar(List<Vector2> outline)
    {
        for (var i = 0; i < outline.Count; i++)
        {
            var (a, b, c) = (outline[(i + outline.Count - 1) % outline.Count], outline[i], outline[(i + 1) % outline.Count]);
            bool Within(Vector2 p) => p != a && p != b && p != c && Side(a, b, p) >= 0 && Side(b, c, p) >= 0 && Side(c, a, p) >= 0;
            if (Side(a, b, c) > 0 && !outline.Exists(Within))
                return i;
        }
        return 0;
    }

    private static float Turning(List<Vector2> outline)
    {
        var area = 0f;
        for (var i = 0; i < outline.Count; i++)
            area += Cross(outline[i], outline[(i + 1) % outline.Count]);
        return area;
    }

    private static float Side(Vector2 from, Vector2 to, Vector2 point) => Cross(to - from, point - from);

    private static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
}
