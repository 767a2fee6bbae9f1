using System.Diagnostics.CodeAnalysis;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>Gives the files of a folder.</summary>
public sealed class FolderResourceProvider(string folder) : ResourceProvider
{
    protected override bool TryGetUrlImplementation(string path, [NotNullWhen(true)] out string? url) =>
        ContainedPath.TryJoin(folder, path, out url) && File.Exists(url);

    protected override void LoadDataImplementation(string path, Action<byte[]?> onLoaded)
    {
        byte[]? data = null;
        try
        {
            if (TryGetUrlImplementation(path, out var file))
                data = File.ReadAllBytes(file);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"Can't read {path}", error);
        }
        onLoaded(data);
    }

    protected override bool ListImplementation(string? subPath, Action<string[]?> onReady)
    {
        var start = Path.GetFullPath(folder);
        if (!string.IsNullOrEmpty(subPath) && !ContainedPath.TryJoin(folder, subPath, out start) || !Directory.Exists(start))
        {
            onReady(null);
            return false;
        }

        onReady([.. Directory.EnumerateFiles(start, "*", SearchOption.AllDirectories).Select(file => file[start.Length..])]);
        return true;
    }
}
