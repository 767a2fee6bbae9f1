using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>
/// A movement as functions of time, in seconds and pixels, y down, degrees clockwise. What is said twice of a joint adds up, so
/// a gesture can be laid over breathing.
/// </summary>
internal sealed class Motion(string name, float seconds)
{
    private const int KeysPerSecond = 15;

    private readonly Dictionary<string, Func<float, SKPoint>> moves = [];
    private readonly Dictionary<string, Func<float, float>> turns = [];
    private readonly Dictionary<string, Func<float, SKPoint>> sizes = [];

    public string Name => name;
    public float Seconds => seconds;

    /// <summary>What slots show, and from when on; nothing for none.</summary>
    public Dictionary<string, (float From, string? Show)[]> Shows { get; } = [];

    /// <summary>How far the parts of a slot have changed their form.</summary>
    public Dictionary<string, Func<float, float>> Morphs { get; } = [];

    public Motion Move(string joint, Func<float, float> x, Func<float, float> y)
    {
        var before = moves.GetValueOrDefault(joint);
        moves[joint] = t => (before?.Invoke(t) ?? default) + new SKPoint(x(t), y(t));
        return this;
    }

    public Motion Turn(string joint, Func<float, float> degrees)
    {
        var before = turns.GetValueOrDefault(joint);
        turns[joint] = t => (before?.Invoke(t) ?? 0) + degrees(t);
        return this;
    }

    /// <summary>Stretches what hangs on a joint; 0 leaves it as it is.</summary>
    public Motion Stretch(string joint, Func<float, float> x, Func<float, float> y)
    {
        var before = sizes.GetValueOrDefault(joint);
        sizes[joint] = t => (before?.Invoke(t) ?? new(1, 1)) + new SKPoint(x(t), y(t));
        return this;
    }

    public Motion Show(string slot, params (float From, string? Show)[] steps)
    {
        Shows[slot] = steps;
        return this;
    }

    public Motion Morph(string slot, Func<float, float> share)
    {
        Morphs[slot] = share;
        return this;
    }

    public IEnumerable<string> Joints => moves.Keys.Union(turns.Keys).Union(sizes.Keys);

    public (float Time, SKPoint Way)[]? MovesOf(string joint) => Sample(moves.GetValueOrDefault(joint), seconds);

    public (float Time, float Degrees)[]? TurnsOf(string joint) => Sample(turns.GetValueOrDefault(joint), seconds);

    public (float Time, SKPoint Size)[]? SizesOf(string joint) => Sample(sizes.GetValueOrDefault(joint), seconds);

    /// <summary>Keys so close together that straight lines between them look smooth; none where nothing changes.</summary>
    public static (float Time, T Value)[]? Sample<T>(Func<float, T>? at, float seconds, int perSecond = KeysPerSecond) where T : IEquatable<T>
    {
        if (at is null)
            return null;
        var count = Math.Max(1, (int)MathF.Round(seconds * perSecond));
        var keys = Enumerable.Range(0, count + 1).Select(i => (Time: i * seconds / count, Value: at(i * seconds / count))).ToArray();
        return [.. keys.Where((key, i) => i == 0 || i == count || !key.Value.Equals(keys[i - 1].Value) || !key.Value.Equals(keys[i + 1].Value))];
    }
}
