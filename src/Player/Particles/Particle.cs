using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>One live sprite of a particle effect, in the effect's own space.</summary>
internal sealed class Particle(BundleData.Emitter emitter, IParticleSprite sprite)
{
    /// <summary>Speeds are per 1/60 s; effects are tuned to this rounded value of it.</summary>
    private const float SpeedUnit = 0.0166666f;

    /// <summary>Particles travel only this share of the distance that was picked for them.</summary>
    private const float TravelFactor = 0.8f * 0.8f;

    /// <summary>In seconds, whatever the lifetime.</summary>
    private const float Halfway = 0.5f;

    private readonly BundleData.Settings _settings = emitter.particleSettings;
    private readonly float _floorY = emitter.useFloor ? emitter.floorY : 0;
    private float _lifetime;
    private Vector2 _startPosition;
    /// <summary>Under gravity the speed, otherwise the whole way from start to end.</summary>
    private Vector2 _velocity;
    private float _bounceFactor;
    private float _frictionFactor;
    private float _rotationSpeed;
    private SKColorF _startTint;
    private SKColorF _endTint;
    private LifeCurve _travel;
    private LifeCurve _tint;
    private LifeCurve _alpha;
    private LifeCurve _scaleX;
    private LifeCurve _scaleY;
    private bool _halfwayPending;
    private EffectElement[] _children = [];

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
    public float BlendSelector => _settings.blendMode == 0 ? 1 : 0;

    /// <summary>Picks the particle's random values, always in the same order, so that a seeded effect repeats itself.</summary>
    public void Init(ParticleSimulation simulation)
    {
        var random = simulation.Random;
        _lifetime = random.Between(_settings.durationMin, _settings.durationMax);
        _startPosition = Position;
        InitMotion(random);
        InitColor(random);
        InitRotation(random);
        InitScale(random);

        SpawnEvent(_settings.spawn.onStart, simulation);
        _halfwayPending = true;
        if (_settings.useChilds)
            _children = [.. _settings.childs.Select(entry => simulation.Spawn(entry, Position, Rotation)).OfType<EffectElement>()];
    }

    public void Update(float dt, ParticleSimulation simulation)
    {
        Age += dt;
        if (Age > _lifetime)
        {
            Die(simulation);
            return;
        }

        var step = dt / SpeedUnit;
        if (emitter.useGravity)
        {
            Fall(step);
            if (_floorY > 0 && Position.Y > _floorY)
            {
                Bounce(simulation);
                if (Dead)
                    return;
            }
        }
        else if (_settings.useMotion)
        {
            Position = _startPosition + _velocity * _travel.At(Age);
        }

        if (_settings.useTint)
            Color = _startTint.Towards(_endTint, Math.Clamp(_tint.At(Age), 0, 1));
        if (_settings.useAlpha)
            Color = Color.WithAlpha(_alpha.At(Age));
        if (_settings.useRotation)
            Rotation += step * _rotationSpeed;
        if (_settings.useScale)
        {
            var x = _scaleX.At(Age);
            Scale = new Vector2(x, _settings.uniformScale ? x : _scaleY.At(Age));
        }

        if (_halfwayPending && Age > Halfway)
        {
            _halfwayPending = false;
            SpawnEvent(_settings.spawn.onHalfway, simulation);
        }

        foreach (var child in _children)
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
            _bounceFactor = random.Between(_settings.bounceFacMin, _settings.bounceFacMax);
            _frictionFactor = 1 - random.Between(_settings.frictionMin, _settings.frictionMax);
            if (_settings.useMotion)
                _velocity = direction * random.Between(_settings.moveSpeedMin, _settings.moveSpeedMax);
        }
        else if (_settings.useMotion)
        {
            _velocity = direction * random.Between(_settings.distanceMin, _settings.distanceMax) * TravelFactor;
            _travel = new LifeCurve(_lifetime, 0, 1, _settings.distanceEase);
        }
    }

    private void InitColor(Random random)
    {
        if (_settings.useTint)
        {
            _startTint = Color = Opaque(_settings.tintStart);
            _endTint = Opaque(_settings.tintEnd);
            _tint = new LifeCurve(_lifetime, 0, 1, _settings.tintEase);
        }

        if (_settings.useAlpha)
        {
            var start = random.Between(_settings.alphaStartMin, _settings.alphaStartMax);
            var end = random.Between(_settings.alphaEndMin, _settings.alphaEndMax);
            var fadeIn = _settings.fadeIn ? _settings.fadeInDurationFac : 0;
            _alpha = new LifeCurve(_lifetime, start, end, _settings.alphaEase, fadeIn, _settings.fadeInEase);
        }
    }

    private void InitRotation(Random random)
    {
        if (!_settings.useRotation)
            return;

        if (_settings.randomStartRotation && !_settings.align)
            Rotation = random.Between(-MathF.PI, MathF.PI);
        _rotationSpeed = random.Between(_settings.rotationSpeedMin, _settings.rotationSpeedMax);
        if (_settings.randomRotationDirection && random.Between(-1, 1) > 0)
            _rotationSpeed = -_rotationSpeed;
    }

    private void InitScale(Random random)
    {
        if (!_settings.useScale)
            return;

        if (_settings.uniformScale)
        {
            var start = random.Between(_settings.scaleStartMin, _settings.scaleStartMax);
            _scaleX = _scaleY = ScaleCurve(start, random.Between(_settings.scaleEndMin, _settings.scaleEndMax), _settings.scaleEase);
        }
        else
        {
            var startX = random.Between(_settings.scaleXStartMin, _settings.scaleXStartMax);
            var startY = random.Between(_settings.scaleYStartMin, _settings.scaleYStartMax);
            _scaleX = ScaleCurve(startX, random.Between(_settings.scaleXEndMin, _settings.scaleXEndMax), _settings.scaleXEase);
            _scaleY = ScaleCurve(startY, random.Between(_settings.scaleYEndMin, _settings.scaleYEndMax), _settings.scaleYEase);
        }

        Scale = new Vector2(_scaleX.At(0), _scaleY.At(0));
    }

    private LifeCurve ScaleCurve(float start, float end, string? ease) =>
        new(_lifetime, start, end, ease, _settings.scaleIn ? _settings.scaleInDurationFac : 0, _settings.scaleInEase);

    private void Fall(float step)
    {
        Position += step * _velocity;
        _velocity.Y += step * emitter.gravity;
        if (_settings.align)
            Rotation = MathF.Atan2(_velocity.Y, _velocity.X);
    }

    private void Bounce(ParticleSimulation simulation)
    {
        Position = Position with { Y = _floorY };
        _velocity *= new Vector2(_frictionFactor, -_bounceFactor);
        SpawnEvent(_settings.spawn.onBounce, simulation);
        if (_settings.stopOnBounce)
            Die(simulation);
    }

    private void Die(ParticleSimulation simulation)
    {
        SpawnEvent(_settings.spawn.onComplete, simulation);
        Dead = true;
        foreach (var child in _children)
            child.Finished = true;
    }

    private void SpawnEvent(BundleData.Spawn[] entries, ParticleSimulation simulation)
    {
        if (!_settings.useSpawns)
            return;

        foreach (var entry in entries)
            simulation.Spawn(entry, Position, Rotation);
    }

    private static SKColorF Opaque(uint rgb) => new SKColor(0xFF000000 | rgb);
}
