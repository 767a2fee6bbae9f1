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
        // Unlike other nodes, particles also take the alpha of the tint.
        material.Color = color;
    }

    public void Destroy() => sceneObject.Destroy();
}
