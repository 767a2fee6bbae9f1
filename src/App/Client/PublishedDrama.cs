using Storvane.Host;
using Storvane.Player;
using Storvane.Service;

namespace Storvane.App;

/// <summary>
/// The drama as the service publishes it: its structure, which is only downloaded when it has changed, and where its files are.
/// </summary>
public sealed class PublishedDrama(ApiClient api, Stored<CachedDrama> file)
{
    private int _id;
    private string _package = "";
    private CachedDrama? _content;
    private IReadOnlyList<ResourceInfo>? _files;

    /// <summary>Empty before the drama has been opened.</summary>
    public DramaData.Episode[] Episodes => _content?.drama?.episodes ?? [];

    /// <summary>What the choices of a chapter are called in the statistics.</summary>
    public Dictionary<string, string>? ChoiceMetrics(string? chapterId) => _content?.choiceMetrics?.GetValueOrDefault(chapterId ?? "");

    /// <summary>Downloads the structure of the drama that a login has named, unless it is here.</summary>
    public async Task<DramaData> Open(DramaDetail detail, string package, bool hasChoiceMetrics, CancellationToken cancellation)
    {
        (_id, _package, _files) = (detail.DramaId, package, null);
        var manifest = detail.ManifestList?.FirstOrDefault(listed => listed is not null)
            ?? throw new ClientException("The drama has no manifest");
        if (file.Read() is { drama: { } known, assets: not null } stored && stored.hash == manifest.Hash)
        {
            _content = stored;
            return known;
        }

        var text = await Fetch(new ResourceInfo("manifest", manifest.Hash ?? "", manifest.Url ?? "", manifest.Key), cancellation);
        var content = ContentManifest.Parse(ResourceProvider.DecodeText(text, text.Length), error => Log.Error(error))
            ?? throw new ClientException("Unable to parse manifest");
        if (string.IsNullOrEmpty(content.Data))
            throw new ClientException("Drama data must be converted first.");

        _content = new CachedDrama
        {
            hash = manifest.Hash,
            assets = content.CollectAssets()
                .Where(asset => asset.Hash is not null)
                .ToDictionary(asset => asset.Path!, asset => asset.Hash!),
        };
        var data = (await ListFiles(cancellation)).FirstOrDefault(resource => resource.Path == content.Data)
            ?? throw new ClientException("Unable to find drama data asset.");
        var drama = BinarySerializer.Deserialize<DramaData>(
            await Fetch(data, cancellation), error => Log.Error($"The drama can't be read: {error}"))
            ?? throw new ClientException("Unable to parse drama data");
        _content.drama = drama;
        if (hasChoiceMetrics)
            _content.choiceMetrics = NameChoices(content, drama);
        file.Write(_content);
        return drama;
    }

    /// <summary>Where the files of the drama can be downloaded: what <see cref="ContentCache"/> is made of.</summary>
    public async Task<IReadOnlyList<ResourceInfo>> ListFiles(CancellationToken cancellation = default)
    {
        if (_files is not null)
            return _files;
        if (_content?.assets is not { } assets)
            throw new ClientException("Unable to download resources list: drama data is not loaded");

        var reply = await api.DownloadResourcesList(_id, _package, [.. assets.Values.Distinct()], cancellation);
        var entries = (reply.Resources ?? []).OfType<ResourceListEntry>()
            .DistinctBy(entry => entry.Hash).ToDictionary(entry => entry.Hash ?? "");
        // Every drama has files, so an empty list is a fault of the service. It would empty the cache.
        if (entries.Count == 0)
            throw new ClientException("Unable to download resources list");
        return _files =
        [
            .. from asset in assets
               where entries.ContainsKey(asset.Value)
               let entry = entries[asset.Value]
               select new ResourceInfo(asset.Key, asset.Value, entry.Url ?? "", entry.Key, entry.Size),
        ];
    }

    /// <summary>The same list as it is now. The addresses in it may be valid for some time only.</summary>
    public Task<IReadOnlyList<ResourceInfo>> ListFilesAgain(CancellationToken cancellation = default)
    {
        _files = null;
        return ListFiles(cancellation);
    }

    /// <summary>Downloads a single file, which isn't kept. Null when the drama has none of that name.</summary>
    public async Task<byte[]?> Read(string path, CancellationToken cancellation)
    {
        path = ContentCache.Normalize(path);
        var listed = (await ListFilesAgain(cancellation)).FirstOrDefault(resource => ContentCache.Normalize(resource.Path) == path);
        return listed is null ? null : await Fetch(listed, cancellation);
    }

    private static async Task<byte[]> Fetch(ResourceInfo resource, CancellationToken cancellation) =>
        await ContentStore.Fetch(resource, cancellation: cancellation) is { Content: { Length: > 0 } content }
            ? content
            : throw new ClientException($"{resource.Path} didn't arrive", "CDN_ERROR");

    /// <summary>The manifest has no ids for episodes and chapters, but the same order as the drama.</summary>
    private static Dictionary<string, Dictionary<string, string>> NameChoices(ContentManifest content, DramaData drama)
    {
        var metrics = new Dictionary<string, Dictionary<string, string>>();
        foreach (var (listed, episode) in content.Episodes.Zip(drama.episodes ?? []))
        {
            foreach (var (chapter, id) in listed.Chapters.Zip(episode.chapters ?? [], (chapter, known) => (chapter, known.id)))
            {
                if (id is null || chapter.Metrics.Count == 0)
                    continue;
                var names = metrics[id] = [];
                foreach (var metric in chapter.Metrics.Where(metric => metric is { Key: not null, Value: not null }))
                    names[metric.Key!] = metric.Value!;
            }
        }
        return metrics;
    }
}
