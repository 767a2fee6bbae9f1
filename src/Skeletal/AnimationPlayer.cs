namespace Storvane.Skeletal;

/// <summary>Plays animations on numbered tracks; higher tracks lie over lower ones.</summary>
public sealed class AnimationPlayer
{
    private readonly SortedList<int, Playback> _tracks = [];

    /// <summary>What played when everything was stopped, for its pose is still seen.</summary>
    private Playback[] _stopped = [];

    /// <summary>What plays on each busy track, lowest first.</summary>
    public IList<Playback> Current => _tracks.Values;

    /// <summary>Replaces what plays on the track.</summary>
    /// <param name="playTimes">0 or less is for ever.</param>
    public Playback Start(int track, Animation animation, int playTimes)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(track);
        return _tracks[track] = new Playback(animation, track, playTimes, _tracks.GetValueOrDefault(track));
    }

    /// <summary>Stops everything; its pose stays.</summary>
    public void Stop(Skeleton skeleton)
    {
        if (_tracks.Count == 0)
            return;
        _stopped = [.. _tracks.Values];
        // One that a jump starts and stops in the same moment has had no time to fade in.
        foreach (var playback in _stopped.Where(playback => playback.Fade == 0))
            playback.Fade = null;
        Apply(skeleton);
        _tracks.Clear();
    }

    /// <summary>All that decides about the pose: what plays, or what has been stopped.</summary>
    public List<Motion> Motions => _tracks.Count > 0
        ? [.. _tracks.Values.Select(playback => playback.Describe(stopped: false))]
        : [.. _stopped.SelectMany(playback => playback.DescribeAll())];

    /// <summary>Goes on with motions of another time, in place of all that plays. Stopped ones move until they are stopped again.</summary>
    public void Resume(List<Motion> motions, SkeletonData data)
    {
        _tracks.Clear();
        foreach (var motion in motions)
        {
            if (data.FindAnimation(motion.Animation) is not { } animation)
                continue;
            var playback = Start(motion.Track, animation, motion.PlayTimes);
            (playback.TimeScale, playback.Time, playback.Fade) = (motion.Speed, motion.Time, motion.Fade);
        }
    }

    public void Advance(float seconds)
    {
        for (var i = 0; i < _tracks.Count; i++)
            _tracks.Values[i].Advance(seconds);
    }

    /// <summary>Poses the skeleton by what plays now.</summary>
    public void Apply(Skeleton skeleton)
    {
        if (_tracks.Count == 0)
            return;
        skeleton.Pose.CopyFrom(skeleton.Rest);
        for (var i = 0; i < _tracks.Count; i++)
            _tracks.Values[i].Apply(skeleton.Pose);
    }
}
