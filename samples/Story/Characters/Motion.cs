using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>What a motion changes about a joint: its place, its angle (as x) or its size (as what is added to 1).</summary>
internal enum Change { Place, Angle, Size }

/// <summary>
/// A movement as functions of time, in seconds and pixels, y down, degrees clockwise. Several changes of one joint add up, so that a
/// gesture can be laid over breathing.
/// </summary>
internal sealed class Motion(string name, float seconds)
{
    /// <summary>How often changes of form are sampled.</summary>
    public const int MorphsPerSecond = 30;

    private readonly Dictionary<(string Joint, Change Change), Func<float, SKPoint>> _changes = [];

    public string Name => name;
    public float Seconds => seconds;

    /// <summary>Which part each slot shows from which time on; null hides the slot.</summary>
    public Dictionary<string, (float From, string? Show)[]> Shows { get; } = [];

    /// <summary>How far the parts of a slot have changed their form, from 0 to 1.</summary>
    public Dictionary<string, Func<float, float>> Morphs { get; } = [];

    public IEnumerable<string> Joints => _changes.Keys.Select(key => key.Joint).Distinct();

    public Motion Move(string joint, Func<float, float> x, Func<float, float> y) => Add(joint, Change.Place, t => new(x(t), y(t)));

    public Motion Turn(string joint, Func<float, float> degrees) => Add(joint, Change.Angle, t => new(degrees(t), 0));

    /// <summary>Stretches what hangs on a joint; 0 leaves it as it is.</summary>
    public Motion Stretch(string joint, Func<float, float> x, Func<float, float> y) => Add(joint, Change.Size, t => new(x(t), y(t)));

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

    public (float Time, SKPoint Value)[]? KeysOf(string joint, Change change) =>
        _changes.TryGetValue((joint, change), out var at) ? Keys(at, 15, change == Change.Size ? 0.0004f : 0.06f) : null;

    public (float Time, SKPoint Share)[] KeysOfMorph(string slot) => Keys(t => new(Morphs[slot](t), 0), MorphsPerSecond, 0.01f);

    private Motion Add(string joint, Change change, Func<float, SKPoint> more)
    {
        var before = _changes.GetValueOrDefault((joint, change));
        _changes[(joint, change)] = before is null ? more : t => before(t) + more(t);
        return this;
    }

    /// <summary>Samples the movement and leaves out the keys that lie on a straight line between others.</summary>
    private (float Time, SKPoint Value)[] Keys(Func<float, SKPoint> at, int perSecond, float tolerance)
    {
        var count = (int)MathF.Round(seconds * perSecond);
        var seen = Enumerable.Range(0, count + 1).Select(i => (Time: i * seconds / count, Value: at(i * seconds / count))).ToArray();
        var keys = new List<int> { 0 };
        for (var next = 2; next <= count; next++)
        {
            if (!IsStraight(seen, keys[^1], next, tolerance))
                keys.Add(next - 1);
        }
        return [.. keys.Append(count).Distinct().Select(key => seen[key])];
    }

    private static bool IsStraight((float Time, SKPoint Value)[] seen, int from, int to, float tolerance)
    {
        for (var i = from + 1; i < to; i++)
        {
            var line = seen[from].Value + (seen[to].Value - seen[from].Value).Times((i - from) / (float)(to - from));
            if (SKPoint.Distance(line, seen[i].Value) > tolerance)
                return false;
        }
        return true;
    }
}
