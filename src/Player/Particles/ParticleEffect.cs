using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// A running particle effect at a place in the world. It plays until it is destroyed, also when it has no particles left.
/// </summary>
public sealed class ParticleEffect
{
    private readonly WorldObject _sceneObject;
    private readonly ParticleRenderer _renderer;
    private readonly ParticleSimulation _simulation;

    /// <summary>Starts the first emitter with that id; an effect without one shows nothing.</summary>
    internal ParticleEffect(int emitterId, BundleData bundle, AtlasData atlas, Texture texture, WorldObject parent, Random random)
    {
        _sceneObject = new WorldObject("particles", parent);
        _renderer = new ShaderUniformRenderer(_sceneObject, texture);
        _simulation = new ParticleSimulation(bundle, atlas, random);
        _simulation.Spawn(new BundleData.Spawn { id = emitterId }, Vector2.Zero, 0);
    }

    public string Name
    {
        get => _sceneObject.Name;
        set => _sceneObject.Name = value;
    }

    /// <summary>Relative to the parent.</summary>
    public Vector3 Position
    {
        get => _sceneObject.Position;
        set => _sceneObject.Position = value;
    }

    public float Scale
    {
        get => _sceneObject.Scale.X;
        set => _sceneObject.Scale = new Vector2(value);
    }

    /// <summary>In radians.</summary>
    public float Rotation
    {
        get => _sceneObject.Turn * MathF.PI / 180;
        set => _sceneObject.Turn = value / MathF.PI * 180;
    }

    /// <summary>An inactive effect stands still and isn't seen; it goes on from there.</summary>
    public bool Active
    {
        get => _sceneObject.Active;
        set => _renderer.SetVisible(value);
    }

    public void Update(float dt)
    {
        if (!Active)
            return;
        _simulation.Update(dt);
        _renderer.UpdateParticles(_simulation.Particles);
    }

    public void SetColor(SKColorF color, float saturation) => _renderer.SetColor(color, saturation);

    public void Destroy() => _renderer.Destroy();
}
