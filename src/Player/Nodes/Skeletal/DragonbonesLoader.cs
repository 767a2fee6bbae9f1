using System.Text.Json;
using SkiaSharp;
using Storvane.Host;
using Storvane.Skeletal;

namespace Storvane.Player;

/// <summary>
/// Loads a DragonBones character: its skeleton, the atlases given after it or else the one that lies beside it, and their pictures.
/// </summary>
public sealed class DragonbonesLoader : TypedResourceLoader<DragonBonesData>
{
    private const string SkeletonEnd = "_ske.json", AtlasEnd = "_tex.json";

    private static readonly BoundedCache<JsonDocument> Skeletons = new(8);
    private static readonly BoundedCache<JsonDocument> AtlasTexts = new(32);

    /// <summary>The provider that the cached texts came from; another one may have other texts under the same paths.</summary>
    private static readonly WeakReference<ResourceProvider?> CachedFrom = new(null);

    /// <summary>The arguments by which nodes ask for a character and get it.</summary>
    internal static string[] Paths(string? path, string?[]? atlasPaths) => [path ?? "", .. (atlasPaths ?? []).Select(atlas => atlas ?? "")];

    public override void Load(string[] args, Action onComplete) => Load(args, data =>
    {
        data?.Hold();
        Resource = data;
        onComplete();
    });

    public override void Unload() => Resource?.Release();

    /// <summary>Answers once, with nothing when there is no such character or it is damaged.</summary>
    private static void Load(string[] paths, Action<DragonBonesData?> onLoaded)
    {
        var path = paths.FirstOrDefault();
        var named = paths.Length > 1 && !string.IsNullOrEmpty(paths[1]);
        var end = path?.LastIndexOf(SkeletonEnd, StringComparison.Ordinal) ?? -1;
        if (string.IsNullOrEmpty(path) || !named && end < 0)
        {
            onLoaded(null);
            return;
        }

        if (!CachedFrom.TryGetTarget(out var source) || source != ResourceProvider.Current)
        {
            CachedFrom.SetTarget(ResourceProvider.Current);
            AtlasTexts.Clear();
            Skeletons.Clear();
        }
        string[] atlasPaths = named ? paths[1..] : [path[..end] + AtlasEnd];
        LoadJson(path, Skeletons, skeleton =>
        {
            if (skeleton is null)
                onLoaded(null);
            else
                LoadAtlases(atlasPaths, beside: !named, atlases =>
                    ResourceProvider.Decode(path, () => Read(paths, skeleton, atlases), onLoaded));
        });
    }

    private static void LoadAtlases(string[] paths, bool beside, Action<IReadOnlyList<(Atlas, Texture)>> onLoaded)
    {
        var atlases = new (Atlas, Texture)?[paths.Length];
        var missing = paths.Length;
        for (var i = 0; i < paths.Length; i++)
        {
            var place = i;
            LoadAtlas(paths[i], beside, atlas =>
            {
                atlases[place] = atlas;
                if (--missing == 0)
                    onLoaded([.. atlases.OfType<(Atlas, Texture)>()]);
            });
        }
    }

    /// <summary>A missing picture is replaced by a tiny empty one, so that the character stands there without it.</summary>
    private static void LoadAtlas(string path, bool beside, Action<(Atlas, Texture)?> onLoaded) => LoadJson(path, AtlasTexts, json =>
    {
        if (json is null || !json.RootElement.TryGetProperty("imagePath", out var image))
        {
            onLoaded(null);
            return;
        }
        var name = image.ValueKind == JsonValueKind.String ? image.GetString()! : "";
        TextureLoader.Load(beside ? ImageBeside(path, name) : name, loaded =>
        {
            var texture = loaded ?? EmptyTexture();
            Atlas? atlas = null;
            try
            {
                atlas = DragonBonesReader.ReadAtlas(json.RootElement, texture.Width, texture.Height);
            }
            catch (InvalidDataException damage)
            {
                Log.Warn($"{path}: {damage.Message}");
                TextureLoader.Unload(texture);
            }
            onLoaded(atlas is null ? null : (atlas, texture));
        });
    });

    private static void LoadJson(string path, BoundedCache<JsonDocument> cache, Action<JsonDocument?> onLoaded)
    {
        if (cache.Get(path) is { } known)
        {
            onLoaded(known);
            return;
        }
        var source = ResourceProvider.Current;
        ResourceProvider.LoadText(path, text => ResourceProvider.Decode(path, () => ParseJson(text), json =>
        {
            // A text that comes late may belong to content that has been replaced meanwhile: don't keep it.
            if (json is not null && source == ResourceProvider.Current && ResourceSet.CacheLimitsEnabled)
                cache.Add(path, json);
            onLoaded(json);
        }));
    }

    private static JsonDocument? ParseJson(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return null;
        try
        {
            var json = JsonDocument.Parse(text);
            return json.RootElement.ValueKind == JsonValueKind.Object ? json : throw new JsonException("there is no object at the top");
        }
        catch (JsonException failure)
        {
            Log.Info("JSON parse exception " + failure.Message);
            return null;
        }
    }

    private static DragonBonesData? Read(string[] paths, JsonDocument skeleton, IReadOnlyList<(Atlas Atlas, Texture Texture)> atlases)
    {
        try
        {
            var armatures = DragonBonesReader.ReadSkeletons(skeleton.RootElement, [.. atlases.Select(atlas => atlas.Atlas)]);
            armatures.SelectMany(armature => armature.LeftOut).LogLeftOut(paths[0]);
            return new DragonBonesData(paths, armatures, atlases);
        }
        catch (InvalidDataException damage)
        {
            Log.Warn($"{paths[0]}: {damage.Message}");
            foreach (var (_, texture) in atlases)
                TextureLoader.Unload(texture);
            return null;
        }
    }

    /// <summary>The picture named in an atlas, looked for in the atlas's folder, always as a PNG.</summary>
    internal static string ImageBeside(string atlasPath, string name)
    {
        const string resources = "Resources";
        var root = atlasPath.LastIndexOf(resources, StringComparison.Ordinal);
        var inside = root > 0 ? atlasPath[Math.Min(root + resources.Length + 1, atlasPath.Length)..] : atlasPath;
        var image = inside.LastIndexOf('/') is > 0 and var slash ? inside[..(slash + 1)] + name : name;
        return (image.LastIndexOf('.') is > 0 and var dot ? image[..dot] : image) + ".png";
    }

    internal static Texture EmptyTexture(string name = "") => Texture.FromPixels(2, 2, new byte[16], name);
}
