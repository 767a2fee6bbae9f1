using System.Numerics;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// The numbers of a running particle effect: its elements, its particles, and the making of new ones from the bundle.
/// </summary>
internal sealed class ParticleSimulation(BundleData bundle, AtlasData atlas, Random random)
{
    /// <summary>Limits elements and particles, each, so that an emitter which spawns itself can't hang the story.</summary>
    public const int MaxAlive = 16384;

    private const int MaxNesting = 32;

    private readonly List<EffectElement> _elements = [];
    private readonly List<Particle> _particles = [];
    private int _nesting;
    private bool _limitReported;

    public Random Random => random;

    public List<Particle> Particles => _particles;

    public IReadOnlyList<EffectElement> Elements => _elements;

    /// <summary>Whether another particle may be added. Dead ones make room at the end of the update.</summary>
    public bool HasRoom => _particles.Count < MaxAlive;

    /// <summary>Whether another element may start. Elements nested too deep spawn themselves and would never end.</summary>
    private bool HasRoomForElement => _nesting < MaxNesting && _elements.Count + _nesting < MaxAlive;

    public void Add(Particle particle) => _particles.Add(particle);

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
        Start(element, position);
        return element;
    }

    /// <summary>Nothing if the bundle lacks the emitter, or when too much is alive already.</summary>
    public EmitterRuntime? CreateEmitter(int id) =>
        HasRoomForElement && Array.Find(bundle.emitters, emitter => emitter.id == id) is { } data
            ? new EmitterRuntime(data, CreateSprite(data.particleSettings))
            : null;

    /// <summary>Adds an element behind those that it spawns itself.</summary>
    public void Start(EffectElement element, Vector2 position)
    {
        element.Position = position;
        _nesting++;
        element.Init(this);
        _nesting--;
        _elements.Add(element);
    }

    public void Update(float dt)
    {
        // Elements that join during the pass are updated in it.
        for (var i = 0; i < _elements.Count; i++)
            _elements[i].Update(dt, this);
        foreach (var particle in _particles)
            particle.Update(dt, this);

        if (!_limitReported && !(HasRoom && HasRoomForElement))
        {
            _limitReported = true;
            Log.Warn($"A particle effect wants more than {MaxAlive} emitters or particles; the rest is left out");
        }
        _elements.RemoveAll(element => element.Finished);
        _particles.RemoveAll(particle => particle.Dead);
    }

    private SequenceRuntime? CreateSequence(int id) =>
        HasRoomForElement && Array.Find(bundle.sequences, sequence => sequence.id == id) is { } data ? new SequenceRuntime(data) : null;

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
