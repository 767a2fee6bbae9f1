using System.Numerics;
using System.Runtime.InteropServices;

namespace Storvane.Skeletal;

/// <summary>
/// Clips triangles to a polygon. Corners carry their texture coordinate in z and w, so that a cut edge also gets the right part of
/// the picture.
/// </summary>
internal sealed class ClipArea
{
    private readonly List<float> _heights = [];
    private readonly List<Edge> _edges = [];
    private readonly List<Edge> _crossed = [];

    /// <summary>The polygon cut into horizontal slices, the lowest first.</summary>
    private readonly List<Slice> _slices = [];

    private List<Vector4> _shape = [];
    private List<Vector4> _cut = [];

    /// <summary>
    /// Sweeps from the lowest corner to the highest. Between the heights of two corners, the crossed edges from left to right are by
    /// turns a left and a right side of the area.
    /// </summary>
    public void SetOutline(ReadOnlySpan<Vector2> outline)
    {
        _heights.Clear();
        _edges.Clear();
        _crossed.Clear();
        _slices.Clear();
        for (var i = 0; i < outline.Length; i++)
        {
            var (from, to) = (outline[i], outline[(i + 1) % outline.Length]);
            _heights.Add(from.Y);
            if (from.Y != to.Y)
                _edges.Add(from.Y < to.Y ? new Edge(from, to) : new Edge(to, from));
        }
        _heights.Sort();
        _edges.Sort(static (a, b) => a.Low.Y.CompareTo(b.Low.Y));

        var next = 0;
        for (var i = 1; i < _heights.Count; i++)
        {
            var (low, high) = (_heights[i - 1], _heights[i]);
            if (low == high)
                continue;
            for (var edge = _crossed.Count - 1; edge >= 0; edge--)
            {
                if (_crossed[edge].High.Y <= low)
                    _crossed.RemoveAt(edge);
            }
            while (next < _edges.Count && _edges[next].Low.Y <= low)
                _crossed.Add(_edges[next++]);
            AddSlices(low, high);
        }
    }

    /// <summary>Clips a triangle, and adds what is left of it as triangles.</summary>
    public void Cut(Vector4 a, Vector4 b, Vector4 c, List<Vector4> left)
    {
        var (lowest, highest) = (Math.Min(a.Y, Math.Min(b.Y, c.Y)), Math.Max(a.Y, Math.Max(b.Y, c.Y)));
        foreach (ref readonly var slice in CollectionsMarshal.AsSpan(_slices))
        {
            if (slice.Low >= highest)
                break;
            if (slice.High <= lowest)
                continue;
            _shape.Clear();
            Add(_shape, a, b, c);
            KeepLeftOf(slice.Left.High, slice.Left.Low);
            KeepLeftOf(slice.Right.Low, slice.Right.High);
            KeepLeftOf(new(0, slice.Low), new(1, slice.Low));
            KeepLeftOf(new(1, slice.High), new(0, slice.High));
            for (var i = 2; i < _shape.Count; i++)
                Add(left, _shape[0], _shape[i - 1], _shape[i]);
        }
    }

    private void AddSlices(float low, float high)
    {
        var crossed = CollectionsMarshal.AsSpan(_crossed);
        var middle = (low + high) / 2;
        // An insertion sort, because the edges are nearly in order from the slice below.
        for (var i = 1; i < crossed.Length; i++)
        {
            for (var at = i; at > 0 && crossed[at].XAt(middle) < crossed[at - 1].XAt(middle); at--)
                (crossed[at], crossed[at - 1]) = (crossed[at - 1], crossed[at]);
        }
        for (var i = 1; i < crossed.Length; i += 2)
        {
            ref var left = ref crossed[i - 1];
            if (left.Slice >= 0 && _slices[left.Slice] is var below && below.High == low && below.Right.IsSame(crossed[i]))
                _slices[left.Slice] = below with { High = high };
            else
            {
                left.Slice = _slices.Count;
                _slices.Add(new Slice(low, high, left, crossed[i]));
            }
        }
    }

    /// <summary>Cuts off what doesn't lie to the left of a line.</summary>
    private void KeepLeftOf(Vector2 from, Vector2 to)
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

    private static void Add(List<Vector4> corners, params ReadOnlySpan<Vector4> triangle) => corners.AddRange(triangle);

    private static float Side(Vector2 from, Vector2 to, Vector2 point) =>
        (to.X - from.X) * (point.Y - from.Y) - (to.Y - from.Y) * (point.X - from.X);

    /// <summary>A part of the area between two heights, with one edge on each side.</summary>
    private readonly record struct Slice(float Low, float High, Edge Left, Edge Right);

    private record struct Edge(Vector2 Low, Vector2 High)
    {
        /// <summary>Index of the last slice that has this edge on its left.</summary>
        public int Slice = -1;

        public readonly float XAt(float y) => Low.X + (High.X - Low.X) * ((y - Low.Y) / (High.Y - Low.Y));

        public readonly bool IsSame(in Edge other) => Low == other.Low && High == other.High;
    }
}
