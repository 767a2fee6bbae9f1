using System.IO.Compression;
using System.Text;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Gives the files of a zip archive, whatever the case of their names. The archive stays open as long as the provider lives.
/// </summary>
public sealed class ZipResourceProvider : ResourceProvider
{
    private readonly Dictionary<string, ZipArchiveEntry> _entries = [];

    /// <summary>Reads from a stream that stays the caller's.</summary>
    public ZipResourceProvider(Stream stream) => Open(() => stream, "Unable to read zip, error: ");

    public ZipResourceProvider(string file) => Open(() => File.OpenRead(file), $"Unable to read zip file {file} error: ");

    /// <summary>False when there was no archive to read: then the provider gives nothing.</summary>
    public bool IsOpen { get; private set; }

    protected override void LoadDataImplementation(string path, Action<byte[]?> onLoaded)
    {
        byte[]? data = null;
        if (_entries.TryGetValue(path.ToLowerInvariant(), out var entry))
            try
            {
                using var content = entry.Open();
                data = Unpacking.ReadExactly(content, entry.CompressedLength, entry.Length, entry.Crc32);
            }
            catch (Exception error) when (error is IOException or InvalidDataException or NotSupportedException)
            {
                Log.Warn($"Can't read {path} from its archive", error);
            }
        onLoaded(data);
    }

    protected override bool ListImplementation(string? subPath, Action<string[]?> onReady)
    {
        if (!IsOpen)
        {
            onReady(null);
            return false;
        }

        var start = (subPath ?? "").ToLowerInvariant();
        onReady([.. _entries.Keys.Where(name => name.StartsWith(start, StringComparison.Ordinal)).Select(name => name[start.Length..])]);
        return true;
    }

    private void Open(Func<Stream> open, string failure)
    {
        try
        {
            var archive = new ZipArchive(open(), ZipArchiveMode.Read, leaveOpen: true, Encoding.UTF8);
            foreach (var entry in archive.Entries.Where(entry => !entry.FullName.EndsWith('/')))
                _entries.TryAdd(entry.FullName.ToLowerInvariant(), entry);
            IsOpen = true;
        }
        catch (Exception error) when (error is IOException or InvalidDataException or UnauthorizedAccessException or ArgumentException)
        {
            Log.Error(failure + error.Message);
        }
    }
}
