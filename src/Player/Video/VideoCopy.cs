using System.Runtime.CompilerServices;
using System.Security.Cryptography;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Files for videos that a player can't open where they are. Their names come from their content, so each is written once.
/// </summary>
internal static class VideoCopy
{
    /// <summary>The path of the copy of each video that is in memory.</summary>
    private static readonly ConditionalWeakTable<byte[], string> Made = [];

    /// <summary>Only the user can write there, because others could guess the files' names.</summary>
    internal static string Folder
    {
        get => field ??= new Folders().Temporary;
        set;
    }

    /// <summary>
    /// The path of a file with these bytes. One that was cut or changed meanwhile is written again. The first time takes longer than a
    /// frame.
    /// </summary>
    public static string Make(byte[] video)
    {
        if (Made.TryGetValue(video, out var made) && new FileInfo(made) is { Exists: true } file && file.Length == video.Length)
            return made;
        var hash = ContentHash(video);
        var path = Path.Combine(Folder, hash + ".mp4");
        if (!File.Exists(path) || ContentHash(File.ReadAllBytes(path)) != hash)
            SafeFile.Write(path, video, ownerOnly: true);
        Made.AddOrUpdate(video, path);
        return path;
    }

    /// <summary>Makes the copy before it is needed. Logs no failure: who needs the copy tries again and does.</summary>
    public static bool TryMake(byte[] video)
    {
        try
        {
            Make(video);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    private static string ContentHash(byte[] bytes) => Convert.ToHexStringLower(MD5.HashData(bytes));
}
