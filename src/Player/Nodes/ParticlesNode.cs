/*
 * Plays a particle effect inside a layer of a scene. The builder's Preload registers the loader
 * under the bundle and atlas paths; the loader reads the two JSON files and then the texture.
 * Create fetches the finished assets with the same two arguments, spawns an effect and places it.
 * From then on the node passes depth, visibility, tint, time and destruction on to that effect.
 */
using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>A particle effect in one layer of a scene. It has no size and takes no taps.</summary>
public sealed class ParticlesNode(string? id, ParticleEffect effect, string layer) : Node(id)
{
    public string Layer { get; } = layer;

    /// <summary>
    /// Replaces Z alone, so the x and y that the builder took from the description survive a change
    /// of depth.
    /// </summary>
    public override void SetDepth(float depth) => effect.Position = effect.Position with { Z = depth };

    public override void SetVisible(bool visible) => effect.Active = visible;

    public override void SetColor(string layer, SKColorF color, float saturation)
    {
        if (layer == Layer)
            effect.SetColor(color, saturation);
    }

    public override void Update(float dt) => effect.Update(dt);

    public override void Destroy() => effect.Destroy();

    public sealed class Description : NodeDescription
    {
        public string? path;
        public string? atlasPath;

        /// <summary>The name of the bundle's emitter that starts.</summary>
        public string? emitter;
        public string? layer;
        public float x, y;
        public float scale = 1;

        /// <summary>In radians, unlike that of other nodes.</summary>
        public float rotation;
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        public override void Preload(IPreloader preloader, Description description)
        {
            if (!string.IsNullOrEmpty(description.path))
                preloader.Register<Loader>(description.path, description.atlasPath ?? "");
        }

        protected override Node? Create(IResources resources, Description description, TransformNode parent)
        {
            // Spawning comes last, so when the path, layer or assets are missing, the chain ends
            // before there is an effect to destroy.
            if (string.IsNullOrEmpty(description.path)
                || parent.GetOrAdd(description.layer) is not { } place
                || resources.Get<EffectAssets>(description.path, description.atlasPath ?? "") is not { } assets
                || assets.Spawn(description.emitter, place) is not { } effect)
                return null;

            effect.Name = description.id ?? "";
            effect.Position = new Vector3(description.x, description.y, 0);
            effect.Scale = description.scale;
            effect.Rotation = description.rotation;
            return new ParticlesNode(description.id, effect, description.layer!);
        }
    }

    /// <summary>Loads a bundle and its atlas, named by two paths, and the texture that the atlas names.</summary>
    public sealed class Loader : TypedResourceLoader<EffectAssets>
    {
        public override void Load(string[] args, Action onComplete)
        {
            // Both paths must be non-empty. Otherwise Resource stays unset, yet onComplete still
            // runs, so that the caller learns that loading has ended.
            if (args is not [{ Length: > 0 } path, { Length: > 0 } atlasPath, ..])
            {
                onComplete();
                return;
            }

            ReadJson<BundleData>(path, bundle => ReadJson<AtlasData>(atlasPath, atlas =>
                TextureLoader.Load(bundle is null ? null : ImagePath(atlas, atlasPath), texture =>
                {
                    // A bundle or atlas that couldn't be read turns the image path into null, so a
                    // texture here implies both, which the two "!" rely on.
                    if (texture is not null)
                        Resource = new EffectAssets(bundle!, atlas!, texture);
                    onComplete();
                })));
        }

        public override void Unload() => Resource?.Destroy();

        private static void ReadJson<T>(string path, Action<T?> onRead) where T : class =>
            ResourceProvider.LoadText(path, text => ResourceProvider.Decode(path, () => EffectJson.Read<T>(text), onRead));

        /// <summary>
        /// A bare file name is looked up beside the atlas: "fire.png" with the atlas "fx/a.json"
        /// gives "fx/fire.png". Without a slash in the atlas path, LastIndexOf gives -1, so the
        /// prefix is empty.
        /// </summary>
        private static string? ImagePath(AtlasData? atlas, string atlasPath) => atlas?.meta.image switch
        {
            null or "" => null,
            var image when image.Contains('/') => image,
            var image => atlasPath[..(atlasPath.LastIndexOf('/') + 1)] + image,
        };
    }
}
