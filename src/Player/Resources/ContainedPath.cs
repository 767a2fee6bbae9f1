using System.Diagnostics.CodeAnalysis;

namespace Storvane.Player;

/// <summary>File paths that come from content: they may name folders, but never leave the folder they belong to.</summary>
public static class ContainedPath
{
    /// <summary>False for a path that would leave <paramref name="folder"/> or isn't valid.</summary>
    public static bool TryJoin(string folder, string path, [NotNullWhen(true)] out string? joined)
    {
        joined = null;
        if (path == "" || path.Contains('\0'))
            return false;

        var root = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder)) + Path.DirectorySeparatorChar;
        var full = Path.GetFullPath(Path.Combine(root, path));
        if (!full.StartsWith(root, StringComparison.Ordinal))
            return false;
        joined = full;
        return true;
    }
}
