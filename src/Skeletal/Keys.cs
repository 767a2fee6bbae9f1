namespace Storvane.Skeletal;

/// <summary>How the values get from one key to the next, as the file has it.</summary>
/// <param name="Points">
/// Null is a straight line, <see cref="Channel.Stepped"/> holds; else inner curve points, two numbers each.
/// </param>
/// <param name="Absolute">
/// The points are true times and values, two points for each number that the key holds; else shares of the step.
/// </param>
internal readonly record struct Tween(float[]? Points, bool Absolute = false)
{
    public static readonly Tween Stepped = new(Channel.Stepped);

    /// <summary>Curves in shares of the step. Null when numbers are missing; those of an unfinished second curve are left out.</summary>
    public static Tween? OfShares(float[] points) => points.Length < 4 ? null : new(points.Length % 6 == 4 ? points : points[..4]);
}

/// <summary>The keys of a timeline: when they are and how they lead on. Makes channels for the numbers they hold.</summary>
internal sealed class Keys
{
    private readonly float[] _times;
    private readonly Tween[] _tweens;

    public Keys(float[] times, Tween[] tweens)
    {
        if (times.Length == 0)
            throw new InvalidDataException("a timeline has no keys");
        for (var i = 1; i < times.Length; i++)
        {
            if (!(times[i] >= times[i - 1]))
                throw new InvalidDataException("the keys of a timeline are out of order");
        }
        (_times, _tweens) = (times, tweens);
    }

    /// <summary>A channel of value · factor + offset.</summary>
    /// <param name="component">Which of the key's numbers this is, for curves that differ between them.</param>
    public Channel Channel(float[] values, float factor = 1, float offset = 0, int component = 0)
    {
        var placed = Array.ConvertAll(values, value => value * factor + offset);
        var curves = new float[]?[placed.Length];
        for (var key = 0; key < placed.Length - 1; key++)
            curves[key] = _tweens[key].Absolute
                ? Own(_tweens[key].Points!, component, factor, offset)
                : Shared(_tweens[key].Points, key, placed);
        return new Channel(_times, placed, curves);
    }

    /// <summary>A channel that switches at each key.</summary>
    public Channel Steps(float[] values)
    {
        var curves = new float[]?[values.Length];
        Array.Fill(curves, Skeletal.Channel.Stepped);
        return new Channel(_times, values, curves);
    }

    /// <summary>A channel that counts the keys, with the share of the way to the next as its fraction.</summary>
    public Channel Progress()
    {
        var counts = Enumerable.Range(0, _times.Length).Select(key => (float)key).ToArray();
        var curves = new float[]?[counts.Length];
        for (var key = 0; key < counts.Length - 1; key++)
            curves[key] = _tweens[key].Absolute ? Own(_tweens[key].Points!, 0, 1, key) : Shared(_tweens[key].Points, key, counts);
        return new Channel(_times, counts, curves);
    }

    private float[]? Shared(float[]? shares, int key, float[] values)
    {
        if (shares is null or [])
            return shares;
        var curve = new float[shares.Length];
        for (var i = 0; i < shares.Length; i += 2)
        {
            curve[i] = _times[key] + (_times[key + 1] - _times[key]) * Math.Clamp(shares[i], 0, 1);
            curve[i + 1] = values[key] + (values[key + 1] - values[key]) * shares[i + 1];
        }
        return curve;
    }

    /// <summary>A straight line for a number that the file gives no curve.</summary>
    private static float[]? Own(float[] points, int component, float factor, float offset)
    {
        if (points.Length < component * 4 + 4)
            return null;
        var own = points.AsSpan(component * 4, 4);
        return [own[0], own[1] * factor + offset, own[2], own[3] * factor + offset];
    }
}
