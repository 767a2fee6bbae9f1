namespace Storvane.Skeletal;

/// <summary>A DragonBones character that plays one animation at a time and lets its slots, skin and bones be changed by hand.</summary>
public sealed class DragonBonesArmature
{
    /// <summary>How deep characters may stand in one another; a file could let one contain itself.</summary>
    private const int Deepest = 4;

    private readonly AnimationPlayer _player = new();
    private readonly Dictionary<Shape, DragonBonesArmature> _inner = [];
    private readonly int _depth;

    public DragonBonesArmature(SkeletonData data) : this(data, 0)
    {
    }

    private DragonBonesArmature(SkeletonData data, int depth)
    {
        _depth = depth;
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

    /// <summary>Stops all animations; the last pose stays.</summary>
    public void Stop() => _player.Clear();

    /// <summary>The only thing that moves the armature. 0 seconds pose it anew.</summary>
    public void Advance(float seconds)
    {
        _player.Advance(seconds);
        _player.Apply(Skeleton);
        Skeleton.UpdateWorld();
        if (Skeleton.Data.Family.Count > 1 && _depth < Deepest)
            AdvanceInner(seconds);
    }

    /// <summary>
    /// Puts on the default skin of another character. Slots that it lacks keep what they show; bones are matched by name.
    /// </summary>
    public void Wear(SkeletonData other)
    {
        if (other.DefaultSkin is { } skin)
            Skeleton.Skin = other == Skeleton.Data ? skin : skin.For(other, Skeleton);
    }

    /// <summary>Characters that stand in a slot play what they are made to play first, for as long as the slot shows them.</summary>
    private void AdvanceInner(float seconds)
    {
        Skeleton.Inner.Clear();
        for (var slot = 0; slot < Slots.Count; slot++)
        {
            if (Skeleton.ShapeOf(slot) is not { Inner: { } display } shape)
                continue;
            if (!_inner.TryGetValue(shape, out var armature))
            {
                if (Skeleton.Data.Family.FirstOrDefault(data => data.Name == display.Armature) is not { } data)
                    continue;
                _inner[shape] = armature = new DragonBonesArmature(data, _depth + 1);
                if (data.FirstAnimation is { } first && armature.HasAnimation(first))
                    armature.Play(first);
            }
            armature.Advance(seconds);
            Skeleton.Inner[slot] = armature.Skeleton;
        }
    }
}
