using System.Collections.Concurrent;

namespace Storvane.Host;

/// <summary>Writes whole files so that a crash leaves either the old or the new one, never half of it.</summary>
public static class SafeFile
{
    /// <summary>Folders that this process has already cleared of half-written files.</summary>
    private static readonly ConcurrentDictionary<string, bool> TidyFolders = new();

    /// <summary>Writes a new file beside the old one, then renames it. With <paramref name="ownerOnly"/> nobody else may read it.</summary>
    public static void Write(string path, ReadOnlySpan<byte> content, bool ownerOnly = false)
    {
        var folder = Path.GetDirectoryName(Path.GetFullPath(path))!;
        Directory.CreateDirectory(folder);
        if (TidyFolders.TryAdd(folder, true))
            TidyUp(folder);

        var beside = $"{path}.{Guid.NewGuid():N}.new";
        try
        {
            var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
            if (ownerOnly && !OperatingSystem.IsWindows())
                options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
            using (var file = new FileStream(beside, options))
            {
                file.Write(content);
                file.Flush(flushToDisk: true);
            }
            File.Move(beside, path, overwrite: true);
        }
        catch
        {
            File.Delete(beside);
            throw;
        }
    }

    /// <summary>Removes what killed processes left half-written. Another process may still be writing a recent file.</summary>
    private static void TidyUp(string folder)
    {
        var old = DateTime.UtcNow.AddHours(-1);
        try
        {
            var names = $"*.{new string('?', 32)}.new";
            foreach (var file in Directory.EnumerateFiles(folder, names, new EnumerationOptions { MatchType = MatchType.Simple }))
            {
                if (File.GetLastWriteTimeUtc(file) < old)
                    File.Delete(file);
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"Half-written files in {folder} can't be removed", error);
        }
    }
}
