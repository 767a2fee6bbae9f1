using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>Lets bones follow the place, angle and size of the target.</summary>
/// <param name="Mix">Six shares in the pose: rotation, x, y, scale x, scale y, shear y.</param>
/// <param name="Offset">Added to what the target has.</param>
/// <param name="Local">Compares bone and target within their own parents instead of in the skeleton's space.</param>
/// <param name="Relative">Adds the target's values instead of approaching them.</param>
internal sealed record FollowConstraint(int[] Bones, int Target, int Mix, BoneParts Offset, bool Local, bool Relative)
    : Constraint(Bones, Target, Mix)
{
    public override void Apply(Skeleton skeleton, ReadOnlySpan<float> pose)
    {
        var mix = pose.Slice(Mix, 6);
        if (mix.IndexOfAnyExcept(0f) < 0)
            return;
        foreach (var bone in Bones)
        {
            if (Local)
                skeleton.PlaceLocally(bone, Follow(skeleton.LocalParts(bone), LocalGoal(skeleton), mix).Matrix);
            else
                skeleton.Place(bone, Follow(BoneParts.Of(skeleton.World(bone)), Goal(skeleton, bone), mix).Matrix);
        }
    }

    private BoneParts LocalGoal(Skeleton skeleton)
    {
        var target = skeleton.LocalParts(Target);
        return new(
            target.Place + Offset.Place, target.Rotation + Offset.Rotation, target.Scale + Offset.Scale, target.Shear + Offset.Shear);
    }

    private BoneParts Goal(Skeleton skeleton, int bone)
    {
        var world = skeleton.World(Target);
        var target = BoneParts.Of(world);
        var side = skeleton.SideOf(bone);
        // Sizes are compared without their signs: what is mirrored stays so.
        var scale = Vector2.Abs(target.Scale) + Offset.Scale;
        if (!Relative && skeleton.World(bone).Mirrors())
            scale.Y = -scale.Y;
        return new(
            Vector2.Transform(Offset.Place, world),
            (Relative ? skeleton.TurnOf(Target) : target.Rotation) + Offset.Rotation * side,
            scale, target.Shear + Offset.Shear * side);
    }

    private BoneParts Follow(BoneParts own, BoneParts goal, ReadOnlySpan<float> mix)
    {
        var (place, scale) = (new Vector2(mix[1], mix[2]), new Vector2(mix[3], mix[4]));
        return Relative
            ? new(own.Place + goal.Place * place, own.Rotation + goal.Rotation * mix[0],
                own.Scale * (Vector2.One + (goal.Scale - Vector2.One) * scale), own.Shear + goal.Shear * mix[5])
            : new(own.Place + (goal.Place - own.Place) * place, own.Rotation + Angles.Short(goal.Rotation - own.Rotation) * mix[0],
                own.Scale + (goal.Scale - own.Scale) * scale, own.Shear + Angles.Short(goal.Shear - own.Shear) * mix[5]);
    }
}
