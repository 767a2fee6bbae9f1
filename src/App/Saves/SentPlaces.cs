using System.Security.Cryptography;
using System.Text;

namespace Storvane.App;

/// <summary>
/// By which the service's place is known as one of this machine, told apart by their marks. Kept beside the save, whose form other versions
/// of the program read, too.
/// </summary>
public sealed class SentPlaces
{
    /// <summary>The last one that the service has accepted or named.</summary>
    public string? accepted;

    /// <summary>Those sent since: the service may have them, but hasn't said so.</summary>
    public List<string> unanswered = [];

    public bool Contains(SaveData place) => Mark(place) is var mark && (mark == accepted || unanswered.Contains(mark));

    /// <summary>The same for the same place with the same memory, however it was stored.</summary>
    public static string Mark(SaveData place)
    {
        string?[] ids = [place.nickName, place.episodeId, place.chapterId, place.commandId];
        var text = string.Join('\n', [.. ids, .. Sorted(place.variables), "", .. Sorted(place.variablesInit)]);
        return Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)));

        static IEnumerable<string> Sorted(Dictionary<string, string>? variables) =>
            (variables ?? []).OrderBy(variable => variable.Key, StringComparer.Ordinal).Select(variable => $"{variable.Key}={variable.Value}");
    }
}
