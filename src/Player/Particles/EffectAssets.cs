using Storvane.Host;

namespace Storvane.Player;

/// <summary>A loaded particle bundle with its atlas and texture, from which any number of effects start.</summary>
public sealed class EffectAssets(BundleData bundle, AtlasData atlas, Texture texture)
{
    /// <summary>Starts the first emitter of that exact name; nothing when there is none.</summary>
    /// <param name="random">Gives the effect its random values. With a seeded one, the effect repeats itself.</param>
    public ParticleEffect? Spawn(string? name, WorldObject parent, Random? random = null)
    {
        if (Array.Find(bundle.emitters, emitter => emitter.name == name) is { } emitter)
            return new ParticleEffect(emitter.id, bundle, atlas, texture, parent, random ?? Random.Shared);
        Log.Warn($"The effect has no emitter '{name}'");
        return null;
    }

    /// <summary>Frees the texture.</summary>
    public void Destroy() => texture.Dispose();
}
