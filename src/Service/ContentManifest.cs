using System.Xml;
using System.Xml.Linq;

namespace Storvane.Service;

/// <summary>
/// What can be downloaded for a drama: its data file and, in the drama's own order, the files of each episode and chapter.
/// </summary>
public sealed record ContentManifest(string? Data, IReadOnlyList<ManifestEpisode> Episodes)
{
    /// <summary>Twice what a manifest needs. The time to read a tree grows with the square of its depth.</summary>
    private const int MaxDepth = 16;

    /// <summary>Null when there is no text, or none that can be read; the latter is logged.</summary>
    public static ContentManifest? Parse(string? text, Action<string> logError)
    {
        if (string.IsNullOrEmpty(text))
            return null;
        try
        {
            CheckDepth(text);
            using var reader = Open(text);
            var root = XElement.Load(reader);
            if (root.Name != "manifest")
                throw new XmlException($"manifest expected instead of {root.Name}");
            return new((string?)root.Attribute("data"), [.. Items(root, "episodes", "episode").Select(ReadEpisode)]);
        }
        catch (XmlException failure)
        {
            logError(failure.Message);
            return null;
        }
    }

    /// <summary>The files to download, one for each path, without those that a chapter names as its own path or canvas.</summary>
    public IReadOnlyList<ManifestAsset> CollectAssets()
    {
        var chapters = Episodes.SelectMany(episode => episode.Chapters);
        var own = chapters.SelectMany(chapter => new[] { chapter.Canvas, chapter.Path }).ToHashSet();
        var assets = new OrderedDictionary<string, ManifestAsset>();
        foreach (var asset in Episodes.SelectMany(episode => episode.Assets.Concat(episode.Chapters.SelectMany(chapter => chapter.Assets))))
        {
            if (!string.IsNullOrEmpty(asset.Path) && !own.Contains(asset.Path))
                assets[asset.Path] = asset;
        }
        return [.. assets.Values];
    }

    /// <summary>The reader's own settings forbid document types, and with them entities.</summary>
    private static XmlReader Open(string text) => XmlReader.Create(new StringReader(text));

    private static void CheckDepth(string text)
    {
        using var reader = Open(text);
        while (reader.Read())
        {
            if (reader.Depth > MaxDepth)
                throw new XmlException($"elements are nested more than {MaxDepth} deep");
        }
    }

    private static ManifestEpisode ReadEpisode(XElement episode) =>
        new(ReadAssets(episode), [.. Items(episode, "chapters", "chapter").Select(ReadChapter)]);

    private static ManifestChapter ReadChapter(XElement chapter) => new(
        (string?)chapter.Attribute("path"),
        (string?)chapter.Attribute("canvas"),
        ReadAssets(chapter),
        [.. Items(chapter, "metrics", "m").Select(m => new ManifestMetric((string?)m.Attribute("k"), (string?)m.Attribute("v")))]);

    private static IReadOnlyList<ManifestAsset> ReadAssets(XElement owner) =>
        [.. Items(owner, "assets", "asset").Select(a => new ManifestAsset((string?)a.Attribute("path"), (string?)a.Attribute("hash")))];

    private static IEnumerable<XElement> Items(XElement owner, string list, string item) => owner.Element(list)?.Elements(item) ?? [];
}

public sealed record ManifestEpisode(IReadOnlyList<ManifestAsset> Assets, IReadOnlyList<ManifestChapter> Chapters);

public sealed record ManifestChapter(
    string? Path, string? Canvas, IReadOnlyList<ManifestAsset> Assets, IReadOnlyList<ManifestMetric> Metrics);

public sealed record ManifestAsset(string? Path, string? Hash);

public sealed record ManifestMetric(string? Key, string? Value);
