using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>Moves bones after the animations have, by what other bones do. Its mixes lie in the pose and can be keyed.</summary>
internal abstract record Constraint(int[] Bones, int Target, int Mix)
{
    /// <summary>The skins that it belongs to; null when it always works.</summary>
    public IReadOnlySet<string>? Skins { get; init; }

    public abstract void Apply(Skeleton skeleton, ReadOnlySpan<float> pose);
}

/// <summary>Turns one bone, or a bone and its child, so that the tip reaches for the target.</summary>
/// <param name="Mix">Followed in the pose by the side to which the joint bends: above 0 is one, else the other.</param>
internal sealed record ReachConstraint(int[] Bones, int Target, int Mix) : Constraint(Bones, Target, Mix)
{
    public override void Apply(Skeleton skeleton, ReadOnlySpan<float> pose)
    {
        var mix = pose[Mix];
        if (mix == 0)
            return;
        var goal = skeleton.World(Target).Translation;
        if (Bones.Length == 1)
        {
            skeleton.Turn(Bones[0], Missing(skeleton, Bones[0], skeleton.World(Bones[0]).Translation, goal) * mix);
            return;
        }

        var (upper, lower) = (Bones[0], Bones[1]);
        var shoulder = skeleton.World(upper).Translation;
        var elbow = skeleton.World(lower).Translation;
        var a = Vector2.Distance(shoulder, elbow);
        var b = Math.Abs(skeleton.Data.Bones[lower].Length) * skeleton.World(lower).AxisX().Length();
        var reach = Math.Clamp(Vector2.Distance(shoulder, goal), Math.Abs(a - b), a + b);
        if (a < 1e-4f || reach < 1e-4f)
            return;

        var bend = MathF.Acos(Math.Clamp((a * a + reach * reach - b * b) / (2 * a * reach), -1, 1)) / Angles.Radians;
        var toJoint = Angles.Of(goal - shoulder) - (pose[Mix + 1] > 0 ? bend : -bend);
        var joint = shoulder + Angles.Direction(toJoint) * a;
        var upperTurn = Angles.Short(toJoint - Angles.Of(elbow - shoulder));
        var lowerTurn = Angles.Short(Missing(skeleton, lower, joint, goal) - upperTurn);
        skeleton.Turn(upper, upperTurn * mix);
        skeleton.Turn(lower, lowerTurn * mix);
    }

    private static float Missing(Skeleton skeleton, int bone, Vector2 origin, Vector2 goal) =>
        Angles.Short(Angles.Of(goal - origin) - Angles.Of(skeleton.World(bone).AxisX()));
}

/// <summary>Lets bones follow the place, angle and size of the target.</summary>
/// <param name="Mix">Six shares in the pose: rotation, x, y, scale x, scale y, shear y.</param>
/// <param name="Relative">Adds the target's values instead of approaching them.</param>
internal sealed record FollowConstraint(int[] Bones, int Target, int Mix, FollowOffset Offset, bool Relative)
    : Constraint(Bones, Target, Mix)
{
    public override void Apply(Skeleton skeleton, ReadOnlySpan<float> pose)
    {
        var mix = pose.Slice(Mix, 6);
        if (mix.IndexOfAnyExcept(0f) < 0)
            return;
        var target = skeleton.World(Target);
        foreach (var bone in Bones)
        {
            var world = skeleton.World(bone);
            var goal = Vector2.Transform(Offset.Place, target);
            var origin = world.Translation + (Relative ? goal : goal - world.Translation) * new Vector2(mix[1], mix[2]);

            var angleX = Angles.Of(world.AxisX());
            var angleY = Angles.Of(world.AxisY());
            var turn = Angles.Short(Angles.Of(target.AxisX()) + Offset.Rotation - (Relative ? 0 : angleX)) * mix[0];
            var open = Angles.Of(target.AxisY()) - Angles.Of(target.AxisX()) + Offset.ShearY;
            var shear = Angles.Short(open - (Relative ? 90 : angleY - angleX)) * mix[5];

            var lengthX = Length(world.AxisX().Length(), target.AxisX().Length() + Offset.ScaleX, mix[3]);
            var lengthY = Length(world.AxisY().Length(), target.AxisY().Length() + Offset.ScaleY, mix[4]);
            skeleton.Place(bone, MatrixParts.From(
                Angles.Direction(angleX + turn) * lengthX, Angles.Direction(angleY + turn + shear) * lengthY, origin));
        }
    }

    private float Length(float own, float goal, float share) => Relative ? own * (1 + (goal - 1) * share) : own + (goal - own) * share;
}

internal sealed record FollowOffset(Vector2 Place, float Rotation, float ScaleX, float ScaleY, float ShearY);
