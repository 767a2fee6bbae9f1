namespace Storvane.Skeletal;

/// <summary>Plays animations on numbered tracks; higher tracks lie over lower ones.</summary>
public sealed class AnimationPlayer
{
    private readonly SortedList<int, Playback> _tracks = [];

    /// <summary>What plays on each busy track, lowest first.</summary>
    public IList<Playback> Current => _tracks.Values;

    /// <summary>Replaces what plays on the track.</summary>
    /// <param name="playTimes">0 or less is for ever.</param>
    public Playback Start(int track, Animation animation, int playTimes)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(track);
        return _tracks[track] = new Playback(animation, track, playTimes, _tracks.GetValueOrDefault(track));
    }

    /// <summary>Stops everything; the last pose stays.</summary>
    public void Clear() => _tracks.Clear();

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
