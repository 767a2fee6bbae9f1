namespace Storvane.Skeletal;

/// <summary>A named animation. It changes only those values of a pose that it has keys for.</summary>
public sealed class Animation
{
    private readonly Timeline[] _timelines;

    internal Animation(string name, float duration, Timeline[] timelines) => (Name, Duration, _timelines) = (name, duration, timelines);

    public string Name { get; }

    /// <summary>Seconds.</summary>
    public float Duration { get; }

    /// <summary>How often the data wants it played; 0 is for ever.</summary>
    public int PlayTimes { get; init; }

    /// <summary>Seconds over which it is blended in from the animation before it.</summary>
    public float FadeIn { get; init; }

    /// <summary>Speed factor.</summary>
    public float Speed { get; init; } = 1;

    /// <summary>Animations that it starts in the characters nested in its slots.</summary>
    internal IReadOnlyList<Cues> Cues { get; init; } = [];

    internal void Apply(Pose pose, float time)
    {
        foreach (var timeline in _timelines)
            timeline.Apply(pose, time);
    }
}

/// <summary>The moments at which the character nested in a slot starts an animation.</summary>
internal sealed record Cues(int Slot, IReadOnlyList<(float Time, string Animation)> Moments);

/// <summary>A timeline's own speed and start offset within its animation. It loops over the animation's duration.</summary>
internal sealed record Pace(float Speed, float Offset, float Duration)
{
    /// <summary>Seconds that keep a rounding error from showing a picture too late.</summary>
    private const float Slack = 1e-5f;

    public float At(float time)
    {
        var place = time * Speed + Offset;
        return Math.Abs(place) < Slack ? 0 : place - (MathF.Ceiling((place - Slack) / Duration) - 1) * Duration + Slack;
    }
}

internal abstract class Timeline(Channel channel)
{
    /// <summary>Null to follow the animation's time.</summary>
    public Pace? Pace { get; set; }

    protected Channel Channel { get; } = channel;

    public float End => Channel.LastTime;

    public void Apply(Pose pose, float time)
    {
        if (Pace is not null)
            time = Pace.At(time);
        var key = Channel.KeyAt(time);
        if (key >= 0)
            Apply(pose, time, key);
    }

    protected abstract void Apply(Pose pose, float time, int key);
}

/// <summary>Moves one number of the pose.</summary>
internal sealed class ValueTimeline(int target, Channel channel) : Timeline(channel)
{
    protected override void Apply(Pose pose, float time, int key) => pose.Values[target] = Channel.Sample(time, key);
}

/// <summary>Moves the points of a mesh. The channel's value is the index of a key plus the progress towards the next.</summary>
internal sealed class DeformTimeline(int target, float[][] offsets, Channel channel) : Timeline(channel)
{
    protected override void Apply(Pose pose, float time, int key)
    {
        var from = offsets[key];
        var to = offsets[Math.Min(key + 1, offsets.Length - 1)];
        var share = Channel.Sample(time, key) - key;
        var values = pose.Values.AsSpan(target, from.Length);
        for (var i = 0; i < values.Length; i++)
            values[i] = from[i] + (to[i] - from[i]) * share;
    }
}

/// <summary>Runs through the numbered pictures of a slot.</summary>
/// <param name="shown">Place in the pose of the picture's number.</param>
internal sealed class SequenceTimeline(int shown, int count, SequenceKey[] keys, Channel channel) : Timeline(channel)
{
    protected override void Apply(Pose pose, float time, int key)
    {
        var (play, backwards, first, delay) = keys[key];
        // The small addition keeps a rounding error from showing a picture too late.
        var steps = delay > 0 ? MathF.Floor((time - Channel.TimeOf(key)) / delay + 0.001f) : 0;
        var (number, last) = (first + (play == SequencePlay.Hold ? 0 : steps), count - 1);
        number = play switch
        {
            SequencePlay.Loop => number % count,
            SequencePlay.PingPong when last > 0 => last - Math.Abs(number % (2 * last) - last),
            _ => Math.Min(number, last)
        };
        pose.Values[shown] = backwards ? last - number : number;
    }
}

internal enum SequencePlay { Hold, Once, Loop, PingPong }

/// <summary>How a sequence runs from a key on.</summary>
/// <param name="Backwards">Pictures are counted from the last one.</param>
/// <param name="First">The picture with which it starts.</param>
/// <param name="Delay">Seconds for which each picture stays.</param>
internal readonly record struct SequenceKey(SequencePlay Play, bool Backwards, int First, float Delay);

/// <summary>Switches what a slot shows.</summary>
internal sealed class DisplayTimeline(int slot, int[] displays, Channel channel) : Timeline(channel)
{
    protected override void Apply(Pose pose, float time, int key) => pose.Displays[slot] = displays[key];
}

/// <summary>Switches what a bone takes from its parent.</summary>
internal sealed class InheritTimeline(int bone, Inherit[] inherits, Channel channel) : Timeline(channel)
{
    protected override void Apply(Pose pose, float time, int key) => pose.Inherits[bone] = inherits[key];
}

/// <summary>Switches the order in which slots are drawn.</summary>
internal sealed class OrderTimeline(int[][] orders, Channel channel) : Timeline(channel)
{
    protected override void Apply(Pose pose, float time, int key) => pose.Order = orders[key];

    /// <summary>Puts each named slot at its index plus its shift and fills the free places with the others in order.</summary>
    public static int[] Shift(int count, IEnumerable<(int Slot, int By)> shifts)
    {
        var order = new int[count];
        Array.Fill(order, -1);
        var moved = new bool[count];
        foreach (var (slot, by) in shifts)
        {
            if (slot < 0 || slot >= count || slot + by < 0 || slot + by >= count)
                throw new InvalidDataException("a slot is moved out of the draw order");
            order[slot + by] = slot;
            moved[slot] = true;
        }
        var next = 0;
        for (var place = 0; place < count; place++)
        {
            if (order[place] >= 0)
                continue;
            while (next < count && moved[next])
                next++;
            order[place] = next < count ? next++ : throw new InvalidDataException("two slots share a place in the draw order");
        }
        return order;
    }
}
