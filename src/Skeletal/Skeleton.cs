using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>A character at one moment: where its bones are and what its slots show.</summary>
public sealed class Skeleton
{
    private readonly Matrix3x2[] _local;
    private readonly Matrix3x2[] _world;
    private readonly bool[] _moved;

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
    public Skin? Skin { get; internal set; }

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
            Array.Copy(Data.Rest.Values, slot.Color, Pose.Values, slot.Color, 4);
    }

    internal ReadOnlySpan<Matrix3x2> Worlds => _world;

    internal ref readonly Matrix3x2 World(int bone) => ref _world[bone];

    internal Shape? ShapeOf(int slot)
    {
        var display = Pose.Displays[slot];
        return Skin?.Find(slot, display) ?? Data.DefaultSkin?.Find(slot, display);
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
        foreach (var constraint in Data.Constraints)
        {
            if (constraint.Skins?.Contains(Skin?.Name ?? "") != false)
                constraint.Apply(this, values);
        }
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
        _world[bone] = world;
        var bones = Data.Bones;
        var parent = bones[bone].Parent < 0 ? Matrix3x2.Identity : _world[bones[bone].Parent];
        if (bones[bone].Inherit == Inherit.All && Matrix3x2.Invert(parent, out var inverse))
            _local[bone] = world * inverse;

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
        var (parentIndex, inherit) = (Data.Bones[bone].Parent, Data.Bones[bone].Inherit);
        ref readonly var local = ref _local[bone];
        if (parentIndex < 0)
            return local;
        ref readonly var parent = ref _world[parentIndex];
        if (inherit == Inherit.All)
            return local * parent;

        var origin = inherit.HasFlag(Inherit.Translation) ? Vector2.Transform(local.Translation, parent) : local.Translation;
        var (x, y) = (local.AxisX(), local.AxisY());
        var mirror = inherit.HasFlag(Inherit.Reflection) && parent.Mirrors() ? -1 : 1;
        var angle = Angles.Of(parent.AxisX());
        if (inherit.HasFlag(Inherit.Scale))
        {
            // The parent stretches along its own axes, whether or not it also turns its children.
            var stretch = Matrix3x2.CreateScale(parent.AxisX().Length(), parent.AxisY().Length() * mirror);
            if (!inherit.HasFlag(Inherit.Rotation))
                stretch = Matrix3x2.CreateRotation(-angle * Angles.Radians) * stretch;
            stretch *= Matrix3x2.CreateRotation(angle * Angles.Radians);
            (x, y) = (stretch.Linear(x), stretch.Linear(y));
        }
        else if (inherit.HasFlag(Inherit.Rotation))
        {
            // The angle may follow an uneven parent, the size doesn't.
            var along = parent.Linear(x);
            var turn = Angles.Of(along) - mirror * Angles.Of(x);
            y = Angles.Direction(turn + mirror * Angles.Of(y)) * y.Length();
            x = along == Vector2.Zero ? x : Vector2.Normalize(along) * x.Length();
        }
        else
            (x, y) = (x * new Vector2(1, mirror), y * new Vector2(1, mirror));
        return MatrixParts.From(x, y, origin);
    }
}
