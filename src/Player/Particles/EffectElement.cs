using System.Numerics;

namespace Storvane.Player;

/// <summary>A running part of a particle effect: an emitter or a sequence of emitters.</summary>
internal abstract class EffectElement
{
    public Vector2 Position { get; set; }

    public float Rotation { get; set; }

    /// <summary>Its own rotation, to which a parent emitter adds its rotation.</summary>
    public float BaseRotation { get; init; }

    public bool AdoptsParentRotation { get; set; }

    /// <summary>Set when it has ended; the effect then drops it after the update.</summary>
    public bool Finished { get; set; }

    /// <summary>Called once, when the element has its place.</summary>
    public virtual void Init(ParticleSimulation simulation)
    {
    }

    public abstract void Update(float dt, ParticleSimulation simulation);
}
