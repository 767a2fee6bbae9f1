using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>How a path is built from its points, which come in threes: a handle, the knot, a handle.</summary>
/// <param name="Closed">The last knot leads on to the first.</param>
/// <param name="Even">Positions are measured along the path's true length; else the handles stretch and squeeze them.</param>
internal sealed record PathForm(bool Closed, bool Even);

/// <summary>A path as it lies at one moment, measured along its curves.</summary>
internal sealed class PathLine
{
    /// <summary>Into how many straight pieces each curve is split to measure it.</summary>
    private const int Pieces = 16;

    private PathForm _form = new(false, true);
    private Vector2[] _points = [];

    /// <summary>How long the path is up to the end of each piece.</summary>
    private float[] _ends = [];
    private int _count;

    public float Length => _count > 0 ? _ends[_count - 1] : 0;

    public void Lay(Shape path, Skeleton skeleton)
    {
        _form = path.Path!;
        if (_points.Length != path.VertexCount)
            _points = new Vector2[path.VertexCount];
        path.Place(skeleton.Worlds, skeleton.Pose.Values, _points);

        var curves = _points.Length / 3 - (_form.Closed ? 0 : 1);
        _count = Math.Max(curves, 0) * Pieces;
        if (_ends.Length < _count)
            _ends = new float[_count];
        var length = 0f;
        for (var curve = 0; curve < curves; curve++)
        {
            var from = PointAt(curve, 0);
            for (var piece = 1; piece <= Pieces; piece++)
            {
                var to = PointAt(curve, piece / (float)Pieces);
                length += Vector2.Distance(from, to);
                _ends[curve * Pieces + piece - 1] = length;
                from = to;
            }
        }
    }

    /// <summary>Place and direction at a distance from the start. An open path goes straight on beyond its ends.</summary>
    public (Vector2 Point, Vector2 Direction) At(float distance)
    {
        if (_form.Closed)
            distance -= MathF.Floor(distance / Length) * Length;
        var within = Math.Clamp(distance, 0, Length);
        var piece = Array.BinarySearch(_ends, 0, _count, within);
        piece = Math.Min(piece < 0 ? ~piece : piece, _count - 1);
        var curve = piece / Pieces;
        var (first, pieces) = _form.Even ? (piece, 1) : (curve * Pieces, Pieces);
        var (start, end) = (first > 0 ? _ends[first - 1] : 0, _ends[first + pieces - 1]);
        var share = end > start ? (within - start) / (end - start) : 0;
        var at = (first % Pieces + share * pieces) / Pieces;

        var direction = DirectionAt(curve, at);
        return (PointAt(curve, at) + direction * (distance - within), direction);
    }

    private Vector2 PointAt(int curve, float at)
    {
        var (a, b, c, d) = Curve(curve);
        var rest = 1 - at;
        return rest * rest * rest * a + 3 * rest * rest * at * b + 3 * rest * at * at * c + at * at * at * d;
    }

    private Vector2 DirectionAt(int curve, float at)
    {
        var (a, b, c, d) = Curve(curve);
        // A handle may lie on its knot, where the curve has no direction yet.
        at = Math.Clamp(at, 0.001f, 0.999f);
        var rest = 1 - at;
        var way = rest * rest * (b - a) + 2 * rest * at * (c - b) + at * at * (d - c);
        return way == Vector2.Zero ? Vector2.UnitX : Vector2.Normalize(way);
    }

    private (Vector2 From, Vector2 Behind, Vector2 Before, Vector2 To) Curve(int curve)
    {
        var (from, to) = (curve * 3 + 1, (curve * 3 + 4) % _points.Length);
        return (_points[from], _points[from + 1], _points[to - 1], _points[to]);
    }
}
