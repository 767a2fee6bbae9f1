using Storvane.Host;

namespace Storvane.App;

public sealed partial class ContentCache
{
    private const int StepKb = 256;

    /// <summary>A folder of files named after their hashes, to take instead of downloading them.</summary>
    public string? SearchRoot { get; init; }

    /// <summary>Room left on this machine; negative when it can't be told.</summary>
    internal Func<long> FreeMegabytes { get; init; } = () => -1;

    /// <summary>What <see cref="Download"/> of these paths would fetch, in kilobytes.</summary>
    public int GetDownloadSizeKb(IEnumerable<string>? paths) => Missing(paths).Sum(resource => resource.SizeKb);

    /// <summary>
    /// Downloads the files that aren't in the folder yet, one after the other. After a failure, the next call downloads only the rest.
    /// Returns how many files were missing.
    /// </summary>
    /// <param name="onProgress">Called before and after each missing file, and during large ones.</param>
    /// <param name="preserveExtraSpaceMb">Room that must be left on this machine afterwards.</param>
    /// <exception cref="ClientException">A file couldn't be downloaded, or the disk has no room, which has a text of its own.</exception>
    public async Task<int> Download(
        IEnumerable<string>? paths,
        Action<DownloadProgress>? onProgress = null,
        int preserveExtraSpaceMb = 0,
        CancellationToken cancellation = default)
    {
        var missing = Missing(paths);
        if (missing is [])
            return 0;
        var (done, total) = (0, missing.Sum(resource => resource.SizeKb));
        if (IsOutOfSpace())
            throw OutOfSpace();

        var copies = FindCopies();
        foreach (var resource in missing)
        {
            onProgress?.Invoke(new DownloadProgress(done, total));
            if (!await Bring(resource, copies, Within(resource), cancellation))
                throw IsOutOfSpace() ? OutOfSpace() : new ClientException("resource download error");
            done += resource.SizeKb;
        }
        onProgress?.Invoke(new DownloadProgress(done, total));
        return missing.Count;

        bool IsOutOfSpace()
        {
            var needed = Math.Max(0, preserveExtraSpaceMb) + (total - done + 1023) / 1024;
            return _folder is null || FreeMegabytes() is >= 0 and var free && needed >= free;
        }

        static ClientException OutOfSpace() => new("The disk has no room for the download", "NOT_ENOUGH_AVAILABLE_SPACE");

        // Reports large files in steps. A report can come late, when the next file has begun, and the bytes start from 0 when a download
        // is repeated.
        Progress<long> Within(ResourceInfo resource)
        {
            var (before, shown) = (done, 0);
            return new Progress<long>(bytes =>
            {
                var part = (int)Math.Min(bytes / 1024, resource.SizeKb);
                if (done != before || part < shown + StepKb)
                    return;
                shown = part;
                onProgress?.Invoke(new DownloadProgress(before + part, total));
            });
        }
    }

    /// <summary>The same for every file of the drama.</summary>
    public Task<int> DownloadAll(
        Action<DownloadProgress>? onProgress = null, int preserveExtraSpaceMb = 0, CancellationToken cancellation = default) =>
        Download(_resources.Keys, onProgress, preserveExtraSpaceMb, cancellation);

    private List<ResourceInfo> Missing(IEnumerable<string>? paths) =>
    [
        .. from path in paths ?? []
           let resource = _resources.GetValueOrDefault(Normalize(path))
           where resource is not null && !File.Exists(LocalPath(resource))
           select resource,
    ];

    private async Task<bool> Bring(
        ResourceInfo resource, Dictionary<string, string> copies, IProgress<long> progress, CancellationToken cancellation)
    {
        // The same content may have come under another path.
        if (File.Exists(LocalPath(resource)))
            return true;
        try
        {
            var copy = copies.TryGetValue(resource.Hash, out var path) ? await File.ReadAllBytesAsync(path, cancellation) : null;
            var file = copy is not null && ContentStore.IsListed(resource, copy)
                ? new FetchedFile(copy, IsChecked: true)
                : await FetchFromStore(resource, progress, cancellation);
            if (file is not null)
                await Task.Run(() => Keep(resource, file), cancellation);
            return file is not null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{resource.Path} can't be kept: {error.Message}");
            return false;
        }
    }

    private Dictionary<string, string> FindCopies()
    {
        var copies = new Dictionary<string, string>();
        if (!Directory.Exists(SearchRoot))
            return copies;
        var all = new EnumerationOptions { RecurseSubdirectories = true };
        foreach (var file in Directory.EnumerateFiles(SearchRoot, "*", all).Where(file => Path.GetDirectoryName(file) != _folder))
            copies[Path.GetFileNameWithoutExtension(file)] = file;
        return copies;
    }
}
