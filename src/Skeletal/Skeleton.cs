using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>A character at one moment: where its bones are and what its slots show.</summary>
public sealed class Skeleton
{
    private readonly Matrix3x2[] _local;
    private readonly Matrix3x2[] _world;
    private readonly bool[] _moved;

    /// <summary>Which bones the current skin turns off; null for characters whose skins turn off none.</summary>
    private bool[]? _asleep;
    private Constraint[] _constraints = [];
    private PathLine? _path;

    public Skeleton(SkeletonData data)
    {
        Data = data;
        Rest = data.Rest.Clone();
        Pose = data.Rest.Clone();
        Skin = data.DefaultSkin;
        _local = new Matrix3x2[data.Bones.Length];
        _world = new Matrix3x2[data.Bones.Length];
        _moved = new bool[data.Bones.Length];
        Offsets = new Vector3[data.Bones.Length];
        UpdateWorld();
    }

    public SkeletonData Data { get; }

    /// <summary>Worn over the default skin; slots that it lacks show the default one.</summary>
    public Skin? Skin
    {
        get;
        internal set
        {
            field = value;
            WakeWhatTheSkinNeeds();
        }
    }

    /// <summary>What is shown where no animation says otherwise.</summary>
    internal Pose Rest { get; }

    internal Pose Pose { get; }

    /// <summary>Added to each bone's x, y and rotation after the animations, for whoever moves bones by hand.</summary>
    internal Vector3[] Offsets { get; }

    /// <summary>Characters that slots show in place of a picture.</summary>
    internal Dictionary<int, Skeleton> Inner { get; } = [];

    /// <exception cref="ArgumentException">There is no skin of that name.</exception>
    public void SetSkin(string? name) =>
        Skin = Data.Skins.FirstOrDefault(skin => skin.Name == name && !string.IsNullOrEmpty(name))
            ?? throw new ArgumentException($"Skin not found: {name}");

    /// <summary>Shows in every slot what the data shows at first.</summary>
    public void SetSlotsToSetup()
    {
        Data.Rest.Displays.CopyTo(Rest.Displays, 0);
        Data.Rest.Displays.CopyTo(Pose.Displays, 0);
        Pose.Order = Data.Rest.Order;
        foreach (var slot in Data.Slots)
        {
            Array.Copy(Data.Rest.Values, slot.Color, Pose.Values, slot.Color, 4);
            if (slot.Dark >= 0)
                Array.Copy(Data.Rest.Values, slot.Dark, Pose.Values, slot.Dark, 3);
        }
    }

    internal ReadOnlySpan<Matrix3x2> Worlds => _world;

    internal ref readonly Matrix3x2 World(int bone) => ref _world[bone];

    internal Shape? ShapeOf(int slot)
    {
        if (_asleep?[Data.Slots[slot].Bone] == true)
            return null;
        var display = Pose.Displays[slot];
        var shape = Skin?.Find(slot, display) ?? Data.DefaultSkin?.Find(slot, display);
        return shape?.Sequence is { } sequence
            ? sequence.Pictures[Math.Clamp((int)MathF.Round(Pose.Values[sequence.Shown]), 0, sequence.Pictures.Length - 1)]
            : shape;
    }

    /// <summary>Places all bones by the pose, then lets the constraints move them.</summary>
    public void UpdateWorld()
    {
        var bones = Data.Bones;
        var values = Pose.Values.AsSpan();
        for (var i = 0; i < bones.Length; i++)
        {
            var v = values.Slice(i * (int)BoneValue.Count, (int)BoneValue.Count);
            var offset = Offsets[i];
            _local[i] = Angles.Matrix(
                v[(int)BoneValue.X] + offset.X, v[(int)BoneValue.Y] + offset.Y, v[(int)BoneValue.Rotation] + offset.Z,
                v[(int)BoneValue.ScaleX], v[(int)BoneValue.ScaleY], v[(int)BoneValue.ShearX], v[(int)BoneValue.ShearY]);
            _world[i] = Compose(i);
        }
        foreach (var constraint in _constraints)
            constraint.Apply(this, values);
    }

    /// <summary>From a bone's origin to its tip as it is now.</summary>
    internal float LengthOf(int bone) => Math.Abs(Data.Bones[bone].Length) * _world[bone].AxisX().Length();

    /// <summary>A path as it lies now. Valid until the next call, which uses the same object.</summary>
    internal PathLine Lay(Shape path)
    {
        _path ??= new PathLine();
        _path.Lay(path, this);
        return _path;
    }

    /// <summary>−1 for a bone under a mirrored one, where every turn goes the other way round; else 1.</summary>
    internal int SideOf(int bone) => Data.Bones[bone].Parent is >= 0 and var parent && _world[parent].Mirrors() ? -1 : 1;

    /// <summary>
    /// A bone's transform within its parent, with what constraints have done so far. Its angle may go beyond a full circle as in the
    /// pose, so that blending it never jumps.
    /// </summary>
    internal BoneParts LocalParts(int bone)
    {
        var pose = Pose.Values.AsSpan(bone * (int)BoneValue.Count, (int)BoneValue.Count);
        var parts = BoneParts.Of(_local[bone], backwards: pose[(int)BoneValue.ScaleX] < 0);
        var posed = pose[(int)BoneValue.Rotation] + Offsets[bone].Z;
        return parts with { Rotation = posed + Angles.Short(parts.Rotation - posed) };
    }

    /// <summary>The sum of the rotations of a bone and its parents, reversed below a mirrored one.</summary>
    internal float TurnOf(int bone)
    {
        var turn = LocalParts(bone).Rotation;
        while (Pose.Inherits[bone].HasFlag(Inherit.Rotation) && Data.Bones[bone].Parent is >= 0 and var parent)
        {
            turn = LocalParts(parent).Rotation + (_local[parent].Mirrors() ? -turn : turn);
            bone = parent;
        }
        return turn;
    }

    /// <summary>Turns a bone around its origin, in degrees, with all that hangs on it.</summary>
    internal void Turn(int bone, float degrees)
    {
        var origin = _world[bone].Translation;
        Place(bone, _world[bone] * Matrix3x2.CreateRotation(degrees * Angles.Radians, origin));
    }

    /// <summary>Puts a bone somewhere else, with all that hangs on it.</summary>
    internal void Place(int bone, in Matrix3x2 world)
    {
        if (Data.Bones[bone].Parent is >= 0 and var parent)
        {
            var (inherit, flip) = InheritanceOf(bone, parent);
            _local[bone] = inherit.ToLocal(world * flip, _world[parent] * flip) ?? _local[bone];
        }
        else
            _local[bone] = world;
        Spread(bone, world);
    }

    /// <summary>Puts a bone somewhere else within its parent, with all that hangs on it.</summary>
    internal void PlaceLocally(int bone, in Matrix3x2 local)
    {
        _local[bone] = local;
        Spread(bone, Compose(bone));
    }

    private void WakeWhatTheSkinNeeds()
    {
        var bones = Data.Bones;
        if (Array.Exists(bones, bone => bone.OfSkins))
        {
            _asleep ??= new bool[bones.Length];
            for (var i = 0; i < bones.Length; i++)
                _asleep[i] = bones[i].Parent is >= 0 and var parent && _asleep[parent]
                    || bones[i].OfSkins && Skin?.Bones.Contains(i) != true && Data.DefaultSkin?.Bones.Contains(i) != true;
        }
        _constraints = Array.FindAll(Data.Constraints, constraint =>
            constraint.Skins?.Contains(Skin?.Name ?? "") != false
            && (_asleep is null || !_asleep[constraint.Target] && !Array.Exists(constraint.Bones, bone => _asleep[bone])));
    }

    private void Spread(int bone, in Matrix3x2 world)
    {
        _world[bone] = world;
        var bones = Data.Bones;
        Array.Clear(_moved);
        _moved[bone] = true;
        for (var i = bone + 1; i < bones.Length; i++)
        {
            if (bones[i].Parent < 0 || !_moved[bones[i].Parent])
                continue;
            _moved[i] = true;
            _world[i] = Compose(i);
        }
    }

    private Matrix3x2 Compose(int bone)
    {
        if (Data.Bones[bone].Parent is not (>= 0 and var parent))
            return _local[bone];
        if (Pose.Inherits[bone] == Inherit.All)
            return _local[bone] * _world[parent];
        var (inherit, flip) = InheritanceOf(bone, parent);
        return inherit.ToWorld(_local[bone], _world[parent] * flip) * flip;
    }

    /// <summary>
    /// What a bone takes from its parent, and how to mirror both spaces before. For bones that are mirrored but not turned with their
    /// parent, the signs of the scales above tell along which axis: a matrix doesn't.
    /// </summary>
    private (Inherit Inherit, Matrix3x2 Flip) InheritanceOf(int bone, int parent)
    {
        var inherit = Pose.Inherits[bone];
        if (inherit.HasFlag(Inherit.Rotation) || !inherit.HasFlag(Inherit.Reflection) || !_world[parent].Mirrors())
            return (inherit, Matrix3x2.Identity);
        var signs = Vector2.One;
        for (var reflects = true; reflects && parent >= 0; parent = Data.Bones[parent].Parent)
        {
            var scale = Pose.Values.AsSpan(DataBuilder.Place(parent, BoneValue.ScaleX), 2);
            signs *= new Vector2(MathF.CopySign(1, scale[0]), MathF.CopySign(1, scale[1]));
            reflects = Pose.Inherits[parent].HasFlag(Inherit.Reflection);
        }
        return (inherit & ~Inherit.Reflection, Matrix3x2.CreateScale(signs));
    }
}
