using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>One live sprite of a particle effect, in the effect's own space.</summary>
internal sealed class Particle(BundleData.Emitter emitter, IParticleSprite sprite)
{
    /// <summary>Speeds are per 1/60 s; effects are tuned to this rounded value of it.</summary>
    private const float SpeedUnit = 0.0166666f;

    /// <summary>An end point lies this share of the drawn distance away.</summary>
    private const float TravelFactor = 0.8f * 0.8f;

    /// <summary>In seconds, whatever the lifetime.</summary>
    private const float Halfway = 0.5f;

    private readonly BundleData.Settings settings = emitter.particleSettings;
    private readonly float floorY = emitter.useFloor ? emitter.floorY : 0;
    private float lifetime;
    private Vector2 startPosition;
    /// <summary>Under gravity the speed, otherwise the whole way from start to end.</summary>
    private Vector2 velocity;
    private float bounceFactor;
    private float frictionFactor;
    private float rotationSpeed;
    private SKColorF startTint;
    private SKColorF endTint;
    private LifeCurve travel;
    private LifeCurve tint;
    private LifeCurve alpha;
    private LifeCurve scaleX;
    private LifeCurve scaleY;
    private bool halfwayPending;
    private EffectElement[] children = [];

    /// <summary>Set by the emitter's shape before <see cref="Init"/>.</summary>
    public Vector2 Position { get; set; }

    /// <summary>Set by the emitter's shape before <see cref="Init"/>, which takes it as the direction of motion.</summary>
    public float Rotation { get; set; }

    public Vector2 Scale { get; private set; } = Vector2.One;

    public SKColorF Color { get; private set; } = new(1, 1, 1);

    public float Age { get; private set; }

    public bool Dead { get; private set; }

    public IParticleSprite Sprite => sprite;

    /// <summary>1 covers what is behind the particle, 0 adds light to it.</summary>
    public float BlendSelector => settings.blendMode == 0 ? 1 : 0;

    /// <summary>Draws the particle's random values, always in the same order.</summary>
    public void Init(ParticleSimulation simulation)
    {
        var random = simulation.Random;
        lifetime = random.Between(settings.durationMin, settings.durationMax);
        startPosition = Position;
        InitMotion(random);
        InitColor(random);
        InitRotation(random);
        InitScale(random);

        SpawnEvent(settings.spawn.onStart, simulation);
        halfwayPending = true;
        if (settings.useChilds)
            children = [.. settings.childs.Select(entry => simulation.Spawn(entry, Position, Rotation)).OfType<EffectElement>()];
    }

    public void Update(float dt, ParticleSimulation simulation)
    {
        Age += dt;
        if (Age > lifetime)
        {
            Die(simulation);
            return;
        }

        var step = dt / SpeedUnit;
        if (emitter.useGravity)
        {
            Fall(step);
            if (floorY > 0 && Position.Y > floorY)
            {
                Bounce(simulation);
                if (Dead)
                    return;
            }
        }
        else if (settings.useMotion)
        {
            Position = startPosition + velocity * travel.At(Age);
        }

        if (settings.useTint)
            Color = startTint.Towards(endTint, Math.Clamp(tint.At(Age), 0, 1));
        if (settings.useAlpha)
            Color = Color.WithAlpha(alpha.At(Age));
        if (settings.useRotation)
            Rotation += step * rotationSpeed;
        if (settings.useScale)
        {
            var x = scaleX.At(Age);
            Scale = new Vector2(x, settings.uniformScale ? x : scaleY.At(Age));
        }

        if (halfwayPending && Age > Halfway)
        {
            halfwayPending = false;
            SpawnEvent(settings.spawn.onHalfway, simulation);
        }

        foreach (var child in children)
        {
            child.Position = Position;
            if (child.AdoptsParentRotation)
                child.Rotation = Rotation;
        }
    }

    private void InitMotion(Random random)
    {
        var (sin, cos) = MathF.SinCos(Rotation);
        var direction = new Vector2(cos, sin);
        if (emitter.useGravity)
        {
            bounceFactor = random.Between(settings.bounceFacMin, settings.bounceFacMax);
            frictionFactor = 1 - random.Between(settings.frictionMin, settings.frictionMax);
            if (settings.useMotion)
                velocity = direction * random.Between(settings.moveSpeedMin, settings.moveSpeedMax);
        }
        else if (settings.useMotion)
        {
            velocity = direction * random.Between(settings.distanceMin, settings.distanceMax) * TravelFactor;
            travel = new LifeCurve(lifetime, 0, 1, settings.distanceEase);
        }
    }

    private void InitColor(Random random)
    {
        if (settings.useTint)
        {
            startTint = Color = Opaque(settings.tintStart);
            endTint = Opaque(settings.tintEnd);
            tint = new LifeCurve(lifetime, 0, 1, settings.tintEase);
        }

        if (settings.useAlpha)
        {
            var start = random.Between(settings.alphaStartMin, settings.alphaStartMax);
            var end = random.Between(settings.alphaEndMin, settings.alphaEndMax);
            var fadeIn = settings.fadeIn ? settings.fadeInDurationFac : 0;
            alpha = new LifeCurve(lifetime, start, end, settings.alphaEase, fadeIn, settings.fadeInEase);
        }
    }

    private void InitRotation(Random random)
    {
        if (!settings.useRotation)
            return;

        if (settings.randomStartRotation && !settings.align)
            Rotation = random.Between(-MathF.PI, MathF.PI);
        rotationSpeed = random.Between(settings.rotationSpeedMin, settings.rotationSpeedMax);
        if (settings.randomRotationDirection && random.Between(-1, 1) > 0)
            rotationSpeed = -rotationSpeed;
    }

    private void InitScale(Random random)
    {
        if (!settings.useScale)
            return;

        if (settings.uniformScale)
        {
            var start = random.Between(settings.scaleStartMin, settings.scaleStartMax);
            scaleX = scaleY = ScaleCurve(start, random.Between(settings.scaleEndMin, settings.scaleEndMax), settings.scaleEase);
        }
        else
        {
            var startX = random.Between(settings.scaleXStartMin, settings.scaleXStartMax);
            var startY = random.Between(settings.scaleYStartMin, settings.scaleYStartMax);
            scaleX = ScaleCurve(startX, random.Between(settings.scaleXEndMin, settings.scaleXEndMax), settings.scaleXEase);
            scaleY = ScaleCurve(startY, random.Between(settings.scaleYEndMin, settings.scaleYEndMax), settings.scaleYEase);
        }

        Scale = new Vector2(scaleX.At(0), scaleY.At(0));
    }

    private LifeCurve ScaleCurve(float start, float end, string? ease) =>
        new(lifetime, start, end, ease, settings.scaleIn ? settings.scaleInDurationFac : 0, settings.scaleInEase);

    private void Fall(float step)
    {
        Position += step * velocity;
        velocity.Y += step * emitter.gravity;
        if (settings.align)
            Rotation = MathF.Atan2(velocity.Y, velocity.X);
    }

    private void Bounce(ParticleSimulation simulation)
    {
        Position = Position with { Y = floorY };
        velocity *= new Vector2(frictionFactor, -bounceFactor);
        SpawnEvent(settings.spawn.onBounce, simulation);
        if (settings.stopOnBounce)
            Die(simulation);
    }

    private void Die(ParticleSimulation simulation)
    {
        SpawnEvent(settings.spawn.onComplete, simulation);
        Dead = true;
        foreach (var child in children)
            child.Finished = true;
    }

    private void SpawnEvent(BundleData.Spawn[] entries, ParticleSimulation simulation)
    {
        if (!settings.useSpawns)
            return;

        foreach (var entry in entries)
            simulation.Spawn(entry, Position, Rotation);
    }

    private static SKColorF Opaque(uint rgb) => new SKColor(0xFF000000 | rgb);
}
