using SkiaSharp;
using Storvane.Host;
using Storvane.Skeletal;

namespace Storvane.Player;

/// <summary>Loads a Spine character: a skeleton, its atlas, and the pictures that the atlas names.</summary>
public sealed class SpineLoader : TypedResourceLoader<SpineData>
{
    public override void Load(string[] args, Action onComplete) => Load(args[0], args.ElementAtOrDefault(1), data =>
    {
        Resource = data;
        onComplete();
    });

    public override void Unload()
    {
        foreach (var texture in Resource?.Textures ?? [])
            TextureLoader.Unload(texture);
        Resource = null;
    }

    /// <summary>Answers once, with nothing when there is no such character or it is damaged.</summary>
    private static void Load(string path, string? atlasPath, Action<SpineData?> onLoaded)
    {
        if (path == "" || string.IsNullOrEmpty(atlasPath))
        {
            onLoaded(null);
            return;
        }
        ResourceProvider.LoadText(path, skeleton =>
        {
            if (string.IsNullOrEmpty(skeleton))
                onLoaded(null);
            else
                ResourceProvider.LoadText(atlasPath, atlas =>
                {
                    if (string.IsNullOrEmpty(atlas))
                        onLoaded(null);
                    else
                        LoadPages(atlasPath, atlas, textures =>
                            ResourceProvider.Decode(path, () => Read(path, skeleton, atlas, textures), onLoaded));
                });
        });
    }

    private static void LoadPages(string atlasPath, string atlas, Action<IReadOnlyList<Texture>> onLoaded)
    {
        var folder = atlasPath[..(atlasPath.LastIndexOf('/') + 1)];
        var pages = atlas.Replace("\r", "").Split('\n').Where(line => line.EndsWith(".png", StringComparison.Ordinal))
            .Select(line => folder + line.Trim()).ToArray();
        var textures = new List<Texture>();
        if (pages.Length == 0)
            onLoaded(textures);
        foreach (var page in pages)
        {
            TextureLoader.Load(page, loaded =>
            {
                var texture = loaded ?? DragonbonesLoader.EmptyTexture();
                texture.Name = Path.GetFileNameWithoutExtension(page);
                textures.Add(texture);
                if (textures.Count == pages.Length)
                    onLoaded(textures);
            });
        }
    }

    private static SpineData? Read(string path, string skeletonText, string atlasText, IReadOnlyList<Texture> textures)
    {
        try
        {
            var atlas = SpineAtlasReader.Read(atlasText);
            var pages = atlas.Pages.Select(page => (page, TextureOf(page))).ToArray();
            foreach (var (page, texture) in pages)
            {
                if (page.Premultiplied)
                    TakeAsPremultiplied(texture);
            }
            var skeleton = SpineReader.Read(skeletonText, atlas);
            skeleton.LeftOut.LogLeftOut(path);
            return new SpineData(skeleton, new PageMaterials(pages), textures);
        }
        catch (InvalidDataException damage)
        {
            Log.Warn($"{path}: {damage.Message}");
            foreach (var texture in textures)
                TextureLoader.Unload(texture);
            return null;
        }

        Texture TextureOf(AtlasPage page) =>
            textures.FirstOrDefault(texture => texture.Name == Path.GetFileNameWithoutExtension(page.Name))
                ?? throw new InvalidDataException($"The page '{page.Name}' has no picture.");
    }

    /// <summary>The file's colours are multiplied by their alpha already, which a picture file can't say of itself.</summary>
    private static void TakeAsPremultiplied(Texture texture)
    {
        var pixels = texture.ReadPixels();
        Texture.FlipRows(pixels, texture.Width * 4);
        var info = new SKImageInfo(texture.Width, texture.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        texture.Replace(SKImage.FromPixelCopy(info, pixels));
    }
}
