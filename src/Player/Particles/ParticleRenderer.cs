using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>Shows the particles of one effect at the effect's object in the world.</summary>
internal abstract class ParticleRenderer(WorldObject sceneObject, Material material)
{
    protected WorldObject SceneObject => sceneObject;

    protected Material Material => material;

    /// <summary>Shows these particles, the first one lowest, until the next call.</summary>
    public abstract void UpdateParticles(IReadOnlyList<Particle> particles);

    public void SetVisible(bool visible) => sceneObject.Active = visible;

    public virtual void SetColor(SKColorF color, float saturation)
    {
        material.SetTint(color, saturation);
        // Particles fade with the tint, which leaves the alpha of other nodes alone.
        material.Color = color;
    }

    public void Destroy() => sceneObject.Destroy();
}
