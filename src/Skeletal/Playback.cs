namespace Storvane.Skeletal;

/// <summary>One playing of an animation on a track. Whoever started it may change its pace, its length and its place.</summary>
public sealed class Playback
{
    private float _sinceStart;

    internal Playback(Animation animation, int track, int playTimes, Playback? before)
    {
        (Animation, Track, PlayTimes, Before) = (animation, track, playTimes, before);
        // A few fades deep is all that can be seen; restarting every frame must not pile them up.
        if (before?.Before?.Before is { } oldest)
            oldest.Before = null;
    }

    public Animation Animation { get; }

    public int Track { get; }

    /// <summary>How often it runs before it holds its end; 0 or less is for ever.</summary>
    public int PlayTimes { get; set; }

    public bool Loop
    {
        get => PlayTimes <= 0;
        set => PlayTimes = value ? 0 : 1;
    }

    /// <summary>Speed factor.</summary>
    public float TimeScale { get; set; } = 1;

    /// <summary>Seconds since its start over which it takes over from what played before on its track.</summary>
    public float MixDuration { get; set; }

    /// <summary>Seconds into the animation, going on through its repetitions.</summary>
    public float Time { get; set; }

    /// <summary>The playback that it replaces, until that has faded out.</summary>
    internal Playback? Before { get; private set; }

    /// <summary>How much of it is seen while it fades in, from 0 to 1; null when that is over.</summary>
    internal float? Fade
    {
        get => Before is not null && _sinceStart < MixDuration ? _sinceStart / MixDuration : null;
        set => (_sinceStart, MixDuration) = value is { } share ? (share, 1) : (0, 0);
    }

    internal Motion Describe(bool stopped)
    {
        var time = !Loop ? Math.Min(Time, Animation.Duration * PlayTimes) : stopped || TimeScale == 0 ? Time : 0;
        return new Motion(Animation.Name, Track, PlayTimes, TimeScale, time, stopped, stopped ? Fade : null);
    }

    /// <summary>What can be seen of a stopped one: first what it has been replacing.</summary>
    internal IEnumerable<Motion> DescribeAll() => [.. Fade is null ? [] : Before!.DescribeAll(), Describe(stopped: true)];

    internal void Advance(float seconds)
    {
        Time += seconds * TimeScale * Animation.Speed;
        _sinceStart += seconds;
        if (_sinceStart > 0 && _sinceStart >= MixDuration)
            Before = null;
        Before?.Advance(seconds);
    }

    internal void Apply(Pose pose)
    {
        if (Before is null || MixDuration <= 0)
        {
            Animation.Apply(pose, Place);
            return;
        }
        // Both start from the tracks below, so what only the old animation has keys for fades back to those.
        var next = pose.Clone();
        Animation.Apply(next, Place);
        Before.Apply(pose);
        pose.FadeTo(next, Math.Clamp(_sinceStart / MixDuration, 0, 1));
    }

    /// <summary>How many repetitions are over.</summary>
    internal int Round
    {
        get
        {
            var round = Animation.Duration <= 0 ? 0 : (int)MathF.Floor(Time / Animation.Duration);
            return PlayTimes > 0 ? Math.Min(round, PlayTimes - 1) : round;
        }
    }

    /// <summary>Seconds into the present repetition.</summary>
    internal float Place
    {
        get
        {
            var duration = Animation.Duration;
            if (duration <= 0)
                return 0;
            if (PlayTimes > 0 && Time >= duration * PlayTimes)
                return duration;
            var place = Time % duration;
            return place < 0 ? place + duration : place;
        }
    }
}
