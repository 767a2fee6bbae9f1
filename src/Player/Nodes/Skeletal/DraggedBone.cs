using System.Numerics;
using Storvane.Skeletal;

namespace Storvane.Player;

/// <summary>
/// A bone that the reader can pull and turn within limits, and that wobbles back when let go. Points are in the armature's space.
/// </summary>
internal sealed class DraggedBone(DragonBonesBone bone, DragonbonesNode.Description.Interaction settings)
{
    private const float Step = 1 / 60f;
    private const float LeastLimit = 0.01f;

    private (float X, float Y, float Rotation) _velocity;
    private float _waiting;
    private Vector2 _last;

    public bool Held { get; private set; }

    /// <summary>Takes hold of the bone if the point touches it.</summary>
    public bool Grab(Vector2 point)
    {
        if (Held || !Touches(point - bone.Position))
            return false;
        (Held, _last) = (true, point);
        return true;
    }

    public void LetGo() => Held = false;

    public void Move(Vector2 point)
    {
        var (x, y, rotation) = bone.Offset;
        if (settings.limitX > LeastLimit || settings.limitY > LeastLimit)
        {
            var pulled = Pull(new Vector2(x, y), point - _last);
            (x, y) = (pulled.X, pulled.Y);
        }
        if (settings.limitR > LeastLimit)
        {
            var limit = settings.limitR * (MathF.PI / 180);
            // The short way round, also right above the bone, where the angle jumps by a full circle.
            var turn = MathF.IEEERemainder(Angle(point - bone.Position) - Angle(_last - bone.Position), MathF.Tau);
            rotation = Math.Clamp(MathF.IEEERemainder(rotation - settings.weight * turn, MathF.Tau), -limit, limit);
        }
        bone.Offset = (x, y, rotation);
        _last = point;
    }

    /// <summary>Swings back in fixed steps, so that it looks the same at every frame rate.</summary>
    public void Wobble(float seconds)
    {
        _waiting += Math.Min(seconds, 1);
        for (; _waiting > Step; _waiting -= Step)
        {
            var (x, y, rotation) = bone.Offset;
            _velocity.X = _velocity.X * settings.wobbleFactor - x * settings.wobbleSpeed;
            _velocity.Y = _velocity.Y * settings.wobbleFactor - y * settings.wobbleSpeed;
            _velocity.Rotation = _velocity.Rotation * settings.wobbleFactor - rotation * settings.wobbleSpeed;
            bone.Offset = (x + _velocity.X, y + _velocity.Y, rotation + _velocity.Rotation);
        }
    }

    private bool Touches(Vector2 fromBone)
    {
        if (settings.interactArea is { } area)
        {
            var corner = fromBone - new Vector2(area.x - area.w / 2, area.y - area.h / 2);
            if (corner is { X: >= 0, Y: >= 0 } && corner.X < area.w && corner.Y < area.h)
                return true;
        }
        return settings.interactRadius > LeastLimit && fromBone.LengthSquared() < settings.interactRadius * settings.interactRadius;
    }

    /// <summary>
    /// Moves along the screen's axes, more and more slowly towards the limits. Offsets count y downwards, points upwards.
    /// </summary>
    private Vector2 Pull(Vector2 offset, Vector2 way)
    {
        var (sin, cos) = MathF.SinCos(bone.Parent?.Rotation ?? 0);
        var (u, v) = (cos * offset.X + sin * offset.Y, cos * offset.Y - sin * offset.X);
        u = Limit(u, way.X, settings.limitX);
        v = Limit(v, -way.Y, settings.limitY);
        return new Vector2(cos * u - sin * v, sin * u + cos * v);
    }

    private float Limit(float offset, float way, float limit)
    {
        var ease = limit > 0 ? 1 - Math.Abs(offset / limit) : 0;
        return Math.Clamp(offset + ease * way * settings.weight * 0.3f, -limit, limit);
    }

    private static float Angle(Vector2 from) => MathF.Atan2(from.X, -from.Y);
}
