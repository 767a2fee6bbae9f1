/*
 * Loads in a chain of callbacks: the skeleton's text, then the atlas, then its pictures, and only
 * then is the skeleton parsed, since it is read against the atlas. A missing text or damaged
 * skeleton ends the chain with null, while a missing picture is replaced by an empty texture. The
 * loaded textures are held by the resource until Unload gives them back.
 */
using Storvane.Host;
using Storvane.Skeletal;

namespace Storvane.Player;

/// <summary>Loads a Spine character: a skeleton, its atlas, and the pictures that the atlas names.</summary>
public sealed class SpineLoader : TypedResourceLoader<SpineData>
{
    /// <summary>
    /// The first argument is the skeleton's path, the second the atlas's. Without the second,
    /// Resource becomes null and onComplete still runs.
    /// </summary>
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
                LoadAtlas(atlasPath, atlas =>
                {
                    if (atlas is null)
                        onLoaded(null);
                    else
                        LoadPages(atlasPath, atlas, pages =>
                            ResourceProvider.Decode(path, () => Read(path, skeleton, atlas, pages), onLoaded));
                });
        });
    }

    private static void LoadAtlas(string path, Action<Atlas?> onLoaded) => ResourceProvider.LoadText(path, text =>
        ResourceProvider.Decode(path, () => string.IsNullOrEmpty(text) ? null : SpineAtlasReader.Read(text), onLoaded));

    private static void LoadPages(string atlasPath, Atlas atlas, Action<IReadOnlyList<(AtlasPage, Texture)>> onLoaded)
    {
        // Page names are relative to the atlas: "a/b/c.atlas" gives "a/b/", and a path without a
        // slash gives "", as -1 + 1 is 0.
        var folder = atlasPath[..(atlasPath.LastIndexOf('/') + 1)];
        var pages = new List<(AtlasPage, Texture)>();
        // With no pages the loop below never runs, so its callback can't report the end.
        if (atlas.Pages.Count == 0)
            onLoaded(pages);
        foreach (var page in atlas.Pages)
        {
            TextureLoader.Load(folder + page.Name, texture =>
            {
                // Pictures are added as they arrive, so each is paired with its page. A failed one
                // must count too, or onLoaded would never be called.
                pages.Add((page, texture ?? DragonbonesLoader.EmptyTexture(page.Name)));
                if (pages.Count == atlas.Pages.Count)
                    onLoaded(pages);
            }, premultiplied: page.Premultiplied);
        }
    }

    private static SpineData? Read(string path, string skeletonText, Atlas atlas, IReadOnlyList<(AtlasPage, Texture Texture)> pages)
    {
        var textures = pages.Select(page => page.Texture).ToArray();
        try
        {
            var skeleton = SpineReader.Read(skeletonText, atlas);
            skeleton.LeftOut.LogLeftOut(path);
            return new SpineData(skeleton, new PageMaterials(pages), textures);
        }
        catch (InvalidDataException damage)
        {
            Log.Warn($"{path}: {damage.Message}");
            // No SpineData will hold these textures, so Unload could not reach them.
            Array.ForEach(textures, TextureLoader.Unload);
            return null;
        }
    }
}
