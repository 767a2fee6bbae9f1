using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// A running particle effect at a place in the world. It plays until it is destroyed, also when it has no particles left.
/// </summary>
public sealed class ParticleEffect
{
    private readonly WorldObject sceneObject;
    private readonly ParticleRenderer renderer;
    private readonly ParticleSimulation simulation;

    /// <summary>Starts the first emitter with that id; an effect without one shows nothing.</summary>
    internal ParticleEffect(int emitterId, BundleData bundle, AtlasData atlas, Texture texture, WorldObject parent, Random random)
    {
        sceneObject = new WorldObject("particles", parent);
        renderer = new ShaderUniformRenderer(sceneObject, texture);
        simulation = new ParticleSimulation(bundle, atlas, random);
        simulation.Spawn(new BundleData.Spawn { id = emitterId }, Vector2.Zero, 0);
    }

    public string Name
    {
        get => sceneObject.Name;
        set => sceneObject.Name = value;
    }

    /// <summary>Relative to the parent.</summary>
    public Vector3 Position
    {
        get => sceneObject.Position;
        set => sceneObject.Position = value;
    }

    public float Scale
    {
        get => sceneObject.Scale.X;
        set => sceneObject.Scale = new Vector2(value);
    }

    /// <summary>In radians.</summary>
    public float Rotation
    {
        get => sceneObject.Turn * MathF.PI / 180;
        set => sceneObject.Turn = value / MathF.PI * 180;
    }

    /// <summary>An inactive effect stands still and isn't seen; it goes on from there.</summary>
    public bool Active
    {
        get => sceneObject.Active;
        set => renderer.SetVisible(value);
    }

    public void Update(float dt)
    {
        if (!Active)
            return;
        simulation.Update(dt);
        renderer.UpdateParticles(simulation.Particles);
    }

    public void SetColor(SKColorF color, float saturation) => renderer.SetColor(color, saturation);

    public void Destroy() => renderer.Destroy();
}
