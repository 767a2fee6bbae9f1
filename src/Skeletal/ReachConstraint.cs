using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>The numbers of a reach in the pose, in their order. Switches are on above 0.</summary>
internal enum ReachValue
{
    Mix,

    /// <summary>Above 0, the second bone bends counter-clockwise, else clockwise.</summary>
    Side,

    /// <summary>How far before its full length the chain begins to slow down, so that it doesn't snap straight.</summary>
    Softness,

    /// <summary>Grows to reach a target that is too far away.</summary>
    Stretch,

    /// <summary>A single bone shrinks when its target is too near.</summary>
    Compress,

    Count
}

/// <summary>Inverse kinematics: turns one bone, or a bone and its child, so that the tip reaches for the target.</summary>
/// <param name="Mix">Place of the <see cref="ReachValue"/>s in the pose.</param>
/// <param name="Uniform">A bone that is stretched also gets thicker.</param>
internal sealed record ReachConstraint(int[] Bones, int Target, int Mix, bool Uniform = false) : Constraint(Bones, Target, Mix)
{
    /// <summary>Lays out the constraint's numbers in the pose.</summary>
    public static int Reserve(
        DataBuilder data, float mix, bool bendPositive, float softness = 0, bool stretch = false, bool compress = false) =>
        data.Reserve(mix, Switch(bendPositive), softness, Switch(stretch), Switch(compress));

    public static float Switch(bool on) => on ? 1 : -1;

    public override void Apply(Skeleton skeleton, ReadOnlySpan<float> pose)
    {
        var values = pose.Slice(Mix, (int)ReachValue.Count);
        if (values[(int)ReachValue.Mix] == 0)
            return;
        var goal = skeleton.World(Target).Translation;
        if (Bones.Length == 1)
            Point(skeleton, goal, values);
        else
            Bend(skeleton, goal, values);
    }

    private void Point(Skeleton skeleton, Vector2 goal, ReadOnlySpan<float> values)
    {
        var (bone, mix) = (Bones[0], values[(int)ReachValue.Mix]);
        var world = skeleton.World(bone);
        var length = skeleton.LengthOf(bone);
        var distance = Vector2.Distance(world.Translation, goal);
        if (length > 0 && values[(int)(distance > length ? ReachValue.Stretch : ReachValue.Compress)] > 0)
            Grow(skeleton, bone, distance / length, mix);
        skeleton.Turn(bone, TurnTowards(skeleton, bone, world.Translation, goal) * mix);
    }

    private void Bend(Skeleton skeleton, Vector2 goal, ReadOnlySpan<float> values)
    {
        var (upper, lower, mix) = (Bones[0], Bones[1], values[(int)ReachValue.Mix]);
        var shoulder = skeleton.World(upper).Translation;
        var elbow = skeleton.World(lower).Translation;
        var (a, b) = (Vector2.Distance(shoulder, elbow), skeleton.LengthOf(lower));
        var distance = Vector2.Distance(shoulder, goal);
        var reach = Soften(distance, a + b, values[(int)ReachValue.Softness]);
        var grown = a;
        if (values[(int)ReachValue.Stretch] > 0)
            (grown, reach) = (a + distance - reach, distance);
        reach = Math.Max(reach, Math.Abs(grown - b));
        if (a < 1e-4f || reach < 1e-4f)
            return;

        var bend = MathF.Acos(Math.Clamp((grown * grown + reach * reach - b * b) / (2 * grown * reach), -1, 1)) / Angles.Radians;
        var side = values[(int)ReachValue.Side] > 0 ? skeleton.SideOf(upper) : -skeleton.SideOf(upper);
        var toGoal = Angles.Of(goal - shoulder);
        var toJoint = toGoal - side * bend;
        var joint = shoulder + Angles.Direction(toJoint) * grown;
        var tip = shoulder + Angles.Direction(toGoal) * reach;
        var upperTurn = Angles.Short(toJoint - Angles.Of(elbow - shoulder), -side);
        var lowerTurn = Angles.Short(TurnTowards(skeleton, lower, joint, tip) - upperTurn, side);
        if (grown > a)
        {
            // Only the first bone grows.
            var forearm = skeleton.World(lower);
            Grow(skeleton, upper, grown / a, mix);
            skeleton.Place(lower, forearm.At(skeleton.World(lower).Translation));
        }
        skeleton.Turn(upper, upperTurn * mix);
        skeleton.Turn(lower, lowerTurn * mix);
    }

    private void Grow(Skeleton skeleton, int bone, float factor, float mix)
    {
        factor = 1 + (factor - 1) * mix;
        skeleton.Place(bone, Matrix3x2.CreateScale(factor, Uniform ? factor : 1) * skeleton.World(bone));
    }

    /// <summary>How far the chain reaches for a target at some distance. A soft one slows down and never gets quite straight.</summary>
    private static float Soften(float distance, float full, float softness)
    {
        softness = Math.Min(softness, full);
        var beyond = distance - full + softness;
        return softness <= 0 || beyond <= 0 ? Math.Min(distance, full) : full - softness + softness * beyond / (softness + beyond);
    }

    private static float TurnTowards(Skeleton skeleton, int bone, Vector2 origin, Vector2 goal) =>
        Angles.Short(Angles.Of(goal - origin) - Angles.Of(skeleton.World(bone).AxisX()));
}
