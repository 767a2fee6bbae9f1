/*
 * Serves files from one folder by paths that ContainedPath must accept first: lookups and listings
 * finish before they return, while reading is handed to MainThread.Beside, with Read as the work
 * and onLoaded as the receiver.
 */
using System.Diagnostics.CodeAnalysis;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>Gives the files of a folder.</summary>
public sealed class FolderResourceProvider(string folder) : ResourceProvider
{
    protected override bool TryGetUrlImplementation(string path, [NotNullWhen(true)] out string? url) =>
        ContainedPath.TryJoin(folder, path, out url) && File.Exists(url);

    /// <summary>Pictures are large: they are read beside the frames.</summary>
    protected override void LoadDataImplementation(string path, Action<byte[]?> onLoaded) => MainThread.Beside(() => Read(path), onLoaded);

    protected override bool ListImplementation(string? subPath, Action<string[]?> onReady)
    {
        var start = Path.GetFullPath(folder);
        // An empty subPath stands for the whole folder. TryJoin would refuse it, so it isn't asked
        // then.
        if (!string.IsNullOrEmpty(subPath) && !ContainedPath.TryJoin(folder, subPath, out start) || !Directory.Exists(start))
        {
            onReady(null);
            return false;
        }

        onReady([.. Directory.EnumerateFiles(start, "*", SearchOption.AllDirectories).Select(file => file[start.Length..])]);
        return true;
    }

    private byte[]? Read(string path)
    {
        try
        {
            // A missing or refused path gives null without a warning; a file that vanishes after
            // the check ends in the catch.
            return TryGetUrlImplementation(path, out var file) ? File.ReadAllBytes(file) : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"Can't read {path}", error);
            return null;
        }
    }
}
