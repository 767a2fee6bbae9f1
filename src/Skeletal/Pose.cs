namespace Storvane.Skeletal;

/// <summary>The numbers of a bone within a pose, in the order in which they are stored.</summary>
internal enum BoneValue { X, Y, Rotation, ScaleX, ScaleY, ShearX, ShearY, Count }

/// <summary>
/// Everything that an animation can change, as plain numbers: bones, slot colours, constraint mixes and mesh points
/// share one array, so that one loop resets or fades a whole pose.
/// </summary>
internal sealed class Pose(float[] values, int[] displays, int[] order, Inherit[] inherits)
{
    /// <summary>Bones first, <see cref="BoneValue.Count"/> numbers each; the data says where the others lie.</summary>
    public readonly float[] Values = values;

    /// <summary>What each slot shows, −1 nothing.</summary>
    public readonly int[] Displays = displays;

    /// <summary>What each bone takes from its parent.</summary>
    public readonly Inherit[] Inherits = inherits;

    /// <summary>Slots from back to front; shared with the data, never written to.</summary>
    public int[] Order = order;

    public Pose Clone() => new([.. Values], [.. Displays], Order, [.. Inherits]);

    public void CopyFrom(Pose other)
    {
        other.Values.CopyTo(Values, 0);
        CopySwitches(other);
    }

    /// <summary>Blends numbers towards another pose, angles the short way round. Displays and draw order switch at once.</summary>
    public void FadeTo(Pose other, float share)
    {
        var rotations = Inherits.Length * (int)BoneValue.Count;
        for (var i = 0; i < Values.Length; i++)
        {
            var way = other.Values[i] - Values[i];
            if (i < rotations && i % (int)BoneValue.Count == (int)BoneValue.Rotation)
                way = Angles.Short(way);
            Values[i] += way * share;
        }
        CopySwitches(other);
    }

    private void CopySwitches(Pose other)
    {
        other.Displays.CopyTo(Displays, 0);
        other.Inherits.CopyTo(Inherits, 0);
        Order = other.Order;
    }
}
