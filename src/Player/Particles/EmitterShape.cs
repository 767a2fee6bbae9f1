using System.Numerics;

namespace Storvane.Player;

/// <summary>Where an emitter's particles start: each shape picks an angle and a distance from the emitter.</summary>
internal abstract class EmitterShape(BundleData.Params data)
{
    protected BundleData.Params Data => data;

    /// <summary>The shape of that name, or none.</summary>
    public static EmitterShape? Create(BundleData.Core core) => core.type switch
    {
        "box" => new BoxShape(core.@params),
        "circle" => new CircleShape(core.@params),
        "ring" => new RingShape(core.@params),
        _ => null,
    };

    /// <summary>Called before the particles of a burst are placed.</summary>
    public virtual void PrepareBurst(int count)
    {
    }

    public void PlaceParticle(EmitterRuntime emitter, Particle particle, Random random)
    {
        var (angle, distance) = Draw(random);
        var (sin, cos) = MathF.SinCos(emitter.Rotation + angle);
        particle.Position = emitter.Position + distance * new Vector2(cos, sin);
        particle.Rotation = data.radial ? emitter.Rotation + angle : emitter.Rotation;
    }

    protected abstract (float Angle, float Distance) Draw(Random random);

    protected float DrawAngle(Random random) => random.Between(-data.angle, data.angle) / 2;
}

/// <summary>A rectangle around the emitter.</summary>
internal sealed class BoxShape(BundleData.Params data) : EmitterShape(data)
{
    protected override (float Angle, float Distance) Draw(Random random)
    {
        var x = random.Between(-Data.width, Data.width) / 2;
        var y = random.Between(-Data.height, Data.height) / 2;
        return (MathF.Atan2(y, x), MathF.Sqrt(x * x + y * y));
    }
}

/// <summary>A disc or a sector of it, denser near the emitter.</summary>
internal sealed class CircleShape(BundleData.Params data) : EmitterShape(data)
{
    protected override (float Angle, float Distance) Draw(Random random)
    {
        var angle = MathF.Abs(Data.angle) < 0.001f ? random.Between(-MathF.PI, MathF.PI) : DrawAngle(random);
        return (angle, Data.radius > 0.001f ? random.Between(0, Data.radius) : 0);
    }
}

/// <summary>An arc around the emitter, filled at random or evenly.</summary>
internal sealed class RingShape(BundleData.Params data) : EmitterShape(data)
{
    private float _nextOffset;
    private float _offsetStep;

    public override void PrepareBurst(int count)
    {
        // On a full circle the first and the last place would be the same, so it has one more gap.
        var isFullCircle = MathF.Tau - Data.angle < 0.1f;
        _nextOffset = isFullCircle ? Data.angle : -Data.angle / 2;
        _offsetStep = Data.angle / (isFullCircle ? count : count - 1f);
    }

    protected override (float Angle, float Distance) Draw(Random random)
    {
        if (!Data.uniform)
            return (DrawAngle(random), Data.radius);

        var offset = _nextOffset;
        _nextOffset += _offsetStep;
        return (offset, Data.radius);
    }
}
