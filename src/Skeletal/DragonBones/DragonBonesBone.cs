using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>A bone, for what follows it or drags it.</summary>
public sealed class DragonBonesBone
{
    private readonly Skeleton _skeleton;
    private readonly int _index;

    internal DragonBonesBone(Skeleton skeleton, int index) => (_skeleton, _index) = (skeleton, index);

    public DragonBonesBone? Parent =>
        _skeleton.Data.Bones[_index].Parent is >= 0 and var parent ? new DragonBonesBone(_skeleton, parent) : null;

    /// <summary>In the armature's space, y up.</summary>
    public Vector2 Position => _skeleton.World(_index).Translation;

    /// <summary>In the armature's space, radians counter-clockwise.</summary>
    public float Rotation
    {
        get
        {
            var axis = _skeleton.World(_index).AxisX();
            return MathF.Atan2(axis.Y, axis.X);
        }
    }

    /// <summary>
    /// Added to the animated pose: x and y in the parent's space with y down, radians clockwise. It shows at the next advance.
    /// </summary>
    public (float X, float Y, float Rotation) Offset
    {
        get
        {
            var offset = _skeleton.Offsets[_index];
            return (offset.X, -offset.Y, -offset.Z * Angles.Radians);
        }
        set => _skeleton.Offsets[_index] = new Vector3(value.X, -value.Y, -value.Rotation / Angles.Radians);
    }
}
