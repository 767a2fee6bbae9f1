using System.Numerics;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// The numbers of a running particle effect: its elements, its particles, and the making of new ones from the bundle.
/// </summary>
internal sealed class ParticleSimulation(BundleData bundle, AtlasData atlas, Random random)
{
    /// <summary>What one update may make of either kind, so that an emitter which spawns itself can't hang the story.</summary>
    public const int MaxNewPerUpdate = 16384;

    private const int MaxNesting = 32;

    private readonly List<EffectElement> _elements = [];
    private readonly List<Particle> _particles = [];
    private int _newElements;
    private int _newParticles;
    private int _nesting;
    private bool _limitReported;

    public Random Random => random;

    public List<Particle> Particles => _particles;

    public IReadOnlyList<EffectElement> Elements => _elements;

    /// <summary>Whether this update may still make particles.</summary>
    public bool HasRoom => _newParticles < MaxNewPerUpdate;

    public void Add(Particle particle)
    {
        _newParticles++;
        _particles.Add(particle);
    }

    /// <summary>Starts what the entry names at the place of what spawns it; nothing if the bundle lacks it.</summary>
    public EffectElement? Spawn(BundleData.Spawn entry, Vector2 position, float rotation)
    {
        EffectElement? element = entry.type switch
        {
            0 => CreateEmitter(entry.id),
            1 => CreateSequence(entry.id),
            _ => null,
        };
        if (element is null)
            return null;

        element.AdoptsParentRotation = entry.adoptRotation;
        if (entry.adoptRotation)
            element.Rotation += rotation;
        return Start(element, position) ? element : null;
    }

    public EmitterRuntime? CreateEmitter(int id) =>
        Array.Find(bundle.emitters, emitter => emitter.id == id) is { } data
            ? new EmitterRuntime(data, CreateSprite(data.particleSettings))
            : null;

    /// <summary>Adds an element behind those that it spawns itself. Refuses what goes beyond the limits.</summary>
    public bool Start(EffectElement element, Vector2 position)
    {
        // Nested this deep it is a circle, of which there would be no end before the next update.
        if (_nesting == MaxNesting)
            _newElements = MaxNewPerUpdate;
        if (_newElements == MaxNewPerUpdate)
            return false;

        _newElements++;
        element.Position = position;
        _nesting++;
        element.Init(this);
        _nesting--;
        _elements.Add(element);
        return true;
    }

    public void Update(float dt)
    {
        // Elements that join during the pass are updated in it.
        for (var i = 0; i < _elements.Count; i++)
            _elements[i].Update(dt, this);
        foreach (var particle in _particles)
            particle.Update(dt, this);

        _elements.RemoveAll(element => element.Finished);
        _particles.RemoveAll(particle => particle.Dead);

        if (!_limitReported && (_newElements == MaxNewPerUpdate || !HasRoom))
        {
            _limitReported = true;
            Log.Warn($"A particle effect wants to make more than {MaxNewPerUpdate} emitters or particles at once; the rest is left out");
        }
        _newElements = _newParticles = 0;
    }

    private SequenceRuntime? CreateSequence(int id) =>
        Array.Find(bundle.sequences, sequence => sequence.id == id) is { } data ? new SequenceRuntime(data) : null;

    private IParticleSprite? CreateSprite(BundleData.Settings settings)
    {
        var image = settings.componentParams;
        var anchor = new Vector2(image.anchorX, image.anchorY);
        if (settings.componentType == 0)
            return atlas.frames.TryGetValue(settings.componentID ?? "", out var frame) ? new SpriteFrame(frame, anchor) : null;
        if (settings.componentType != 1)
            return null;

        var prefix = $"mc_{settings.componentID}_";
        var frames = atlas.frames
            .Where(entry => entry.Key.StartsWith(prefix, StringComparison.Ordinal))
            .OrderBy(entry => entry.Key, StringComparer.Ordinal)
            .Select(entry => entry.Value)
            .ToArray();
        return frames.Length == 0
            ? null
            : new SpriteAnimation(frames, anchor, random.Between(image.animationSpeedMin, image.animationSpeedMax), image.loop);
    }
}
