using System.Security.Cryptography;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Files for videos that a player can't open where they are. Their names come from their content, so each is written once.
/// </summary>
internal static class VideoCopy
{
    /// <summary>The user's own, since anybody can tell the names.</summary>
    internal static string Folder
    {
        get => field ??= new Folders().Temporary;
        set;
    }

    /// <summary>The path of a file with these bytes. One that was cut or changed meanwhile is written again.</summary>
    public static string Make(byte[] video)
    {
        var hash = ContentHash(video);
        var path = Path.Combine(Folder, hash + ".mp4");
        if (!File.Exists(path) || ContentHash(File.ReadAllBytes(path)) != hash)
            SafeFile.Write(path, video, ownerOnly: true);
        return path;
    }

    private static string ContentHash(byte[] bytes) => Convert.ToHexStringLower(MD5.HashData(bytes));
}
