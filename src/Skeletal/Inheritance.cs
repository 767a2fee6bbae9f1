using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>What a bone takes from its parent.</summary>
[Flags]
internal enum Inherit { None = 0, Translation = 1, Rotation = 2, Scale = 4, Reflection = 8, All = 15 }

/// <summary>Turns a bone's matrix within its parent into the one in the world, and back.</summary>
internal static class Inheritance
{
    public static Matrix3x2 ToWorld(this Inherit inherit, in Matrix3x2 local, in Matrix3x2 parent)
    {
        if (inherit == Inherit.All)
            return local * parent;
        return (local.At(Vector2.Zero) * Frame(inherit, parent, local.AxisX()))
            .At(inherit.HasFlag(Inherit.Translation) ? Vector2.Transform(local.Translation, parent) : local.Translation);
    }

    /// <summary>Null if the parent is scaled to nothing.</summary>
    public static Matrix3x2? ToLocal(this Inherit inherit, in Matrix3x2 world, in Matrix3x2 parent)
    {
        if (!Matrix3x2.Invert(parent, out var toParent))
            return null;
        if (inherit == Inherit.All)
            return world * toParent;
        return Matrix3x2.Invert(Frame(inherit, parent, toParent.Linear(world.AxisX())), out var fromFrame)
            ? (world.At(Vector2.Zero) * fromFrame)
                .At(inherit.HasFlag(Inherit.Translation) ? Vector2.Transform(world.Translation, toParent) : world.Translation)
            : null;
    }

    /// <summary>The rotation, scale and mirroring that a bone takes from its parent, if it doesn't take everything.</summary>
    /// <param name="axisX">The direction of the bone's own x axis, as the parent sees it.</param>
    private static Matrix3x2 Frame(Inherit inherit, in Matrix3x2 parent, Vector2 axisX)
    {
        var mirror = inherit.HasFlag(Inherit.Reflection) && parent.Mirrors() ? -1 : 1;
        if (inherit.HasFlag(Inherit.Scale))
        {
            // The parent stretches along its own axes, whether or not it also turns its children.
            var angle = Angles.Of(parent.AxisX()) * Angles.Radians;
            var stretch =
                Matrix3x2.CreateScale(parent.AxisX().Length(), parent.AxisY().Length() * mirror) * Matrix3x2.CreateRotation(angle);
            return inherit.HasFlag(Inherit.Rotation) ? stretch : Matrix3x2.CreateRotation(-angle) * stretch;
        }
        // An unevenly scaled parent changes the bone's angle, but not its size.
        var turn = inherit.HasFlag(Inherit.Rotation) ? Angles.Of(parent.Linear(axisX)) - mirror * Angles.Of(axisX) : 0;
        return Matrix3x2.CreateScale(1, mirror) * Matrix3x2.CreateRotation(turn * Angles.Radians);
    }
}
