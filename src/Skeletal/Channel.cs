namespace Storvane.Skeletal;

/// <summary>
/// One animated number over time. Every key is an absolute value in pose units, so that sampling needs no knowledge of
/// what the number means.
/// </summary>
internal sealed class Channel
{
    /// <summary>The curve of a key that holds its value until the next key.</summary>
    public static readonly float[] Stepped = [];

    private readonly float[] _times;
    private readonly float[] _values;
    private readonly float[]?[] _curves;

    /// <param name="times">Seconds, ascending.</param>
    /// <param name="values">One value a key.</param>
    /// <param name="curves">
    /// How each key leads to the next: null is a straight line, <see cref="Stepped"/> holds, else the inner points
    /// (time, value, time, value, ...) of a chain of cubic curves, every third point lying on the curve.
    /// </param>
    public Channel(float[] times, float[] values, float[]?[] curves)
    {
        _times = times;
        _values = values;
        _curves = curves;
    }

    public float LastTime => _times[^1];

    public float TimeOf(int key) => _times[key];

    /// <summary>The last key at or before a time, −1 before the first.</summary>
    public int KeyAt(float time)
    {
        var key = Array.BinarySearch(_times, time);
        if (key < 0)
            return ~key - 1;
        while (key + 1 < _times.Length && _times[key + 1] == time)
            key++;
        return key;
    }

    public float Sample(float time, int key)
    {
        var value = _values[key];
        if (key == _values.Length - 1 || ReferenceEquals(_curves[key], Stepped))
            return value;
        if (_curves[key] is { } curve)
            return Follow(curve, key, time);
        var share = (time - _times[key]) / (_times[key + 1] - _times[key]);
        return value + (_values[key + 1] - value) * share;
    }

    private float Follow(float[] curve, int key, float time)
    {
        var (x0, y0) = (_times[key], _values[key]);
        var at = 0;
        while (at + 6 <= curve.Length && curve[at + 4] < time)
        {
            (x0, y0) = (curve[at + 4], curve[at + 5]);
            at += 6;
        }
        var (x3, y3) = at + 6 <= curve.Length ? (curve[at + 4], curve[at + 5]) : (_times[key + 1], _values[key + 1]);
        var s = Solve(x0, curve[at], curve[at + 2], x3, time);
        return Cubic(y0, curve[at + 1], curve[at + 3], y3, s);
    }

    /// <summary>Finds where on the curve a time lies: Newton's method, with bisection where that would leave the range.</summary>
    private static float Solve(float x0, float x1, float x2, float x3, float x)
    {
        if (x3 <= x0)
            return 1;
        var (low, high, s) = (0f, 1f, (x - x0) / (x3 - x0));
        var tolerance = (x3 - x0) * 1e-6f;
        for (var i = 0; i < 24; i++)
        {
            var miss = Cubic(x0, x1, x2, x3, s) - x;
            if (Math.Abs(miss) <= tolerance)
                break;
            if (miss > 0)
                high = s;
            else
                low = s;
            var r = 1 - s;
            var slope = 3 * (r * r * (x1 - x0) + 2 * r * s * (x2 - x1) + s * s * (x3 - x2));
            var next = s - miss / slope;
            s = next > low && next < high ? next : (low + high) / 2;
        }
        return s;
    }

    private static float Cubic(float a, float b, float c, float d, float s)
    {
        var r = 1 - s;
        return r * r * r * a + 3 * r * r * s * b + 3 * r * s * s * c + s * s * s * d;
    }
}
