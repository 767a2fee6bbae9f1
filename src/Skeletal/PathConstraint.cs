using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>The numbers of a path constraint in the pose, in their order.</summary>
internal enum PathValue { Position, Spacing, MixRotate, MixX, MixY, Count }

/// <summary>How far the bones of a path constraint are apart.</summary>
internal enum PathSpacing
{
    /// <summary>By their own lengths and the given spacing.</summary>
    Length,

    Fixed,

    /// <summary>By a share of the whole path.</summary>
    Percent,

    /// <summary>By their own lengths, all stretched alike so that they fill the path.</summary>
    Proportional
}

/// <summary>Where the bones of a path constraint point.</summary>
internal enum PathTurn
{
    /// <summary>Along the path.</summary>
    Tangent,

    /// <summary>To the next bone.</summary>
    Chain,

    /// <summary>To the next bone, and as long as the way to it.</summary>
    ChainScale
}

/// <summary>Lines bones up along the path that a slot shows. While it shows none, they stay where they are.</summary>
/// <param name="Target">The slot's bone.</param>
/// <param name="Mix">Place of the <see cref="PathValue"/>s in the pose.</param>
/// <param name="Share">The position is a share of the path's length.</param>
/// <param name="Rotation">Added to the bones' angles.</param>
internal sealed record PathConstraint(
    int[] Bones, int Target, int Slot, int Mix, bool Share, PathSpacing Spacing, PathTurn Turn, float Rotation)
    : Constraint(Bones, Target, Mix)
{
    public override void Apply(Skeleton skeleton, ReadOnlySpan<float> pose)
    {
        var values = pose.Slice(Mix, (int)PathValue.Count);
        if (values[(int)PathValue.MixRotate..].IndexOfAnyExcept(0f) < 0 || skeleton.ShapeOf(Slot) is not { Path: not null } path)
            return;
        var line = skeleton.Lay(path);
        if (line.Length <= 0)
            return;

        // Measured before anything moves: a bone may take its size from the one before it.
        var gaps = Bones.Length <= 256 ? stackalloc float[Bones.Length] : new float[Bones.Length];
        for (var i = 0; i < gaps.Length; i++)
            gaps[i] = skeleton.LengthOf(Bones[i]);
        Space(gaps, line.Length, values[(int)PathValue.Spacing]);

        var distance = values[(int)PathValue.Position] * (Share ? line.Length : 1);
        var here = line.At(distance);
        for (var i = 0; i < gaps.Length; i++)
        {
            var next = line.At(distance += gaps[i]);
            Place(skeleton, Bones[i], here.Point, Turn == PathTurn.Tangent ? here.Direction : next.Point - here.Point, values);
            here = next;
        }
    }

    /// <summary>Turns the bones' lengths into the distances between them.</summary>
    private void Space(Span<float> gaps, float whole, float spacing)
    {
        var total = 0f;
        foreach (var length in gaps)
            total += length;
        foreach (ref var gap in gaps)
            gap = Spacing switch
            {
                PathSpacing.Fixed => spacing,
                PathSpacing.Percent => spacing * whole,
                PathSpacing.Proportional => total > 0 ? gap * whole / total : whole / gaps.Length,
                _ => gap + spacing
            };
    }

    private void Place(Skeleton skeleton, int bone, Vector2 place, Vector2 way, ReadOnlySpan<float> values)
    {
        var world = skeleton.World(bone);
        var mix = values[(int)PathValue.MixRotate];
        var turn = Angles.Short(Angles.Of(way) + Rotation * skeleton.SideOf(bone) - Angles.Of(world.AxisX())) * mix;
        var grow = Turn == PathTurn.ChainScale && skeleton.LengthOf(bone) is > 0 and var length ? 1 + (way.Length() / length - 1) * mix : 1;
        var shares = new Vector2(values[(int)PathValue.MixX], values[(int)PathValue.MixY]);
        var origin = world.Translation + (place - world.Translation) * shares;
        skeleton.Place(bone, (Matrix3x2.CreateScale(grow, 1) * world * Matrix3x2.CreateRotation(turn * Angles.Radians)).At(origin));
    }
}
