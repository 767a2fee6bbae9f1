using System.Security.Cryptography;
using System.Text;
using Storvane.Host;
using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>Finds the story's files by the hashes in its manifests, and the manifests by the hashes of their content.</summary>
internal sealed class ServedFiles
{
    private readonly ServedStory _story;
    private readonly Uri _address;
    private readonly Dictionary<string, byte[]> _manifests = [];
    private readonly Dictionary<string, string> _paths = [];

    /// <summary>The part of all addresses that changes when earlier ones are no longer valid.</summary>
    private volatile string _signature = "";

    public ServedFiles(ServedStory story, Uri address)
    {
        (_story, _address) = (story, address);
        foreach (var manifest in story.Languages.Select(language => language.Manifest))
        {
            _manifests[Digest(manifest)] = manifest;
            var assets = ContentManifest.Parse(Encoding.UTF8.GetString(manifest), error => Log.Error(error))?.CollectAssets();
            foreach (var asset in assets ?? [])
                _paths[asset.Hash!] = asset.Path!;
        }
        // The announcement and the banner may use pictures that no manifest lists.
        foreach (var picture in new[] { Offers.Announcement.Picture, Offers.Banner.Picture }.Except(_paths.Values))
            _paths[Digest(Encoding.UTF8.GetBytes(picture))] = picture;
    }

    public static string Digest(byte[] content) => Convert.ToHexStringLower(MD5.HashData(content));

    /// <summary>Where a file lies; null for an unknown hash.</summary>
    public ResourceListEntry? Find(string hash)
    {
        if (_manifests.TryGetValue(hash, out var manifest))
            return Entry(hash, "manifest.xml", manifest.Length / 1024 + 1);
        if (!_paths.TryGetValue(hash, out var path))
            return null;
        return Entry(hash, Path.GetFileName(path), _story.Size(path));
    }

    /// <summary>Makes all addresses invalid that were named so far.</summary>
    public void EndAddresses() => _signature = $"?signature={Guid.NewGuid():N}";

    /// <summary>The hash in a requested path; null when nothing lies there, or no longer.</summary>
    /// <param name="path">With its query.</param>
    public string? HashOf(string path) => path.Split('/') is ["", "files", var hash, ..]
        && Find(hash) is { } file && file.Url == new Uri(_address, path).ToString() ? hash : null;

    /// <summary>The address of a file by its path, for pictures outside the story.</summary>
    public string AddressOf(string path) => Find(_paths.First(entry => entry.Value == path).Key)!.Url!;

    /// <summary>Null for an unknown hash. Waits for a file that isn't made yet.</summary>
    public async Task<byte[]?> Read(string hash)
    {
        if (_manifests.TryGetValue(hash, out var manifest))
            return manifest;
        if (!_paths.TryGetValue(hash, out var path))
            return null;
        await _story.WhenMade(path);
        return await File.ReadAllBytesAsync(Path.Combine(_story.Folder, path));
    }

    private ResourceListEntry Entry(string hash, string name, int kilobytes) =>
        new(new Uri(_address, $"files/{hash}/{name}{_signature}").ToString(), null, hash, _story.FileKey, kilobytes);
}
