namespace Storvane.Skeletal;

/// <summary>A DragonBones character that plays one animation at a time and lets its slots, skin and bones be changed by hand.</summary>
public sealed class DragonBonesArmature
{
    /// <summary>How deep characters may be nested, because a file could let one contain itself.</summary>
    private const int Deepest = 4;

    /// <summary>How many characters may be nested in one altogether, because a few lines of a file could ask for millions.</summary>
    private const int MostInner = 250;

    private readonly AnimationPlayer _player = new();

    /// <summary>By slot and what is nested there: a skin that is put on again brings new shapes, but the same characters.</summary>
    private readonly Dictionary<(int Slot, InnerCharacter Character), DragonBonesArmature> _inner = [];

    /// <summary>For each slot the last cue that the character in it has followed.</summary>
    private readonly Dictionary<int, (Playback Playback, int Count)> _followed = [];

    private readonly int _depth;

    /// <summary>The armature that isn't nested in another; counts the nested ones.</summary>
    private readonly DragonBonesArmature _outermost;

    private int _innerCount;

    public DragonBonesArmature(SkeletonData data) : this(data, null)
    {
    }

    private DragonBonesArmature(SkeletonData data, DragonBonesArmature? holder)
    {
        (_depth, _outermost) = holder is null ? (0, this) : (holder._depth + 1, holder._outermost);
        Skeleton = new Skeleton(data);
        Slots = [.. data.Slots.Select((slot, index) => new DragonBonesSlot(Skeleton, slot.Name, index))];
    }

    public Skeleton Skeleton { get; }

    /// <summary>In the data's order.</summary>
    public IReadOnlyList<DragonBonesSlot> Slots { get; }

    public DragonBonesSlot? FindSlot(string name) => Slots.FirstOrDefault(slot => slot.Name == name);

    public DragonBonesBone? FindBone(string name) =>
        Skeleton.Data.BoneIndex(name) is >= 0 and var index ? new DragonBonesBone(Skeleton, index) : null;

    public bool HasAnimation(string name) => Skeleton.Data.FindAnimation(name) is not null;

    /// <summary>Starts an animation of the data; nothing moves before the next <see cref="Advance"/>.</summary>
    /// <param name="playTimes">−1 is the data's own count, 0 for ever.</param>
    public Playback Play(string name, int playTimes = -1)
    {
        var animation = Skeleton.Data.FindAnimation(name) ?? throw new ArgumentException($"There is no animation '{name}'.", nameof(name));
        var playback = _player.Start(0, animation, playTimes < 0 ? animation.PlayTimes : playTimes);
        // A counted animation is moved by hand and must show exactly the moment asked for.
        playback.MixDuration = playback.Loop ? animation.FadeIn : 0;
        return playback;
    }

    /// <summary>Stops all animations; their pose stays.</summary>
    public void Stop() => _player.Stop(Skeleton);

    /// <summary>What decides about the pose.</summary>
    public List<Motion> Motions => _player.Motions;

    /// <summary>Goes on with a motion of another time, in place of what plays.</summary>
    public Playback? Resume(List<Motion> motions)
    {
        _player.Resume(motions, Skeleton.Data);
        return _player.Current.FirstOrDefault();
    }

    /// <summary>Moves the armature on. 0 seconds pose it anew. Nothing but this and <see cref="Seek"/> moves it.</summary>
    public void Advance(float seconds)
    {
        _player.Advance(seconds);
        Show(seconds);
    }

    /// <summary>Goes to a moment of what plays. Going forwards also advances the characters nested in the slots.</summary>
    public void Seek(Playback playback, float time)
    {
        var way = Math.Max(time - playback.Time, 0);
        playback.Time = time;
        Show(way);
    }

    /// <summary>
    /// Puts on the default skin of another character. Slots that it lacks keep what they show; bones are matched by name.
    /// </summary>
    public void Wear(SkeletonData other)
    {
        if (other.DefaultSkin is { } skin)
            Skeleton.Skin = other == Skeleton.Data ? skin : skin.For(other, Skeleton);
    }

    private void Show(float seconds)
    {
        _player.Apply(Skeleton);
        Skeleton.UpdateWorld();
        if (_depth < Deepest)
            AdvanceInner(seconds);
    }

    /// <summary>A nested character starts again each time its slot shows it, and with every cue of the animation.</summary>
    private void AdvanceInner(float seconds)
    {
        for (var slot = 0; slot < Slots.Count; slot++)
        {
            if (Skeleton.ShapeOf(slot) is not { Inner: { } display } || FindInner(slot, display) is not { } armature)
            {
                Skeleton.Inner.Remove(slot);
                continue;
            }
            var way = seconds;
            if (Skeleton.Inner.GetValueOrDefault(slot) != armature.Skeleton)
            {
                way = 0;
                Skeleton.Inner[slot] = armature.Skeleton;
                armature.Stop();
                armature.Start(display.Starts ?? armature.Skeleton.Data.FirstAnimation);
            }
            if (NextCue(slot) is var (animation, since))
            {
                armature.Start(animation);
                way = since;
            }
            armature.Advance(way);
        }
    }

    private DragonBonesArmature? FindInner(int slot, InnerCharacter display)
    {
        if (_inner.TryGetValue((slot, display), out var known))
            return known;
        if (_outermost._innerCount == MostInner || display.Family.FirstOrDefault(data => data.Name == display.Name) is not { } found)
            return null;
        _outermost._innerCount++;
        return _inner[(slot, display)] = new DragonBonesArmature(found, this);
    }

    private void Start(string? animation)
    {
        if (animation is not null && HasAnimation(animation))
            Play(animation);
    }

    /// <summary>The latest cue for a slot's character if it hasn't been followed yet, and how many seconds ago it was.</summary>
    private (string Animation, float Since)? NextCue(int slot)
    {
        if (_player.Current is not [var playback] || playback.Animation.Cues.FirstOrDefault(cues => cues.Slot == slot) is not { } cues)
            return null;
        var moments = cues.Moments;
        var count = playback.Round * moments.Count + moments.Count(moment => moment.Time <= playback.Place);
        if (_followed.GetValueOrDefault(slot) == (playback, count))
            return null;
        _followed[slot] = (playback, count);
        if (count == 0)
            return null;
        var (time, animation) = moments[(count - 1) % moments.Count];
        var since = playback.Place - time;
        return (animation, since < 0 ? since + playback.Animation.Duration : since);
    }
}
