using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>
/// What the local service serves: a folder with the story's files, and what it knows about the story in each language.
/// </summary>
public sealed record ServedStory(string Folder, IReadOnlyList<ServedLanguage> Languages)
{
    /// <summary>Waits until a file, named as in the manifests, can be read. Some are made only when they are asked for.</summary>
    public Func<string, Task> WhenMade { get; init; } = _ => Task.CompletedTask;

    /// <summary>The length of a file in kilobytes, as far as it is known.</summary>
    public Func<string, int> Size { get; init; } =
        path => new FileInfo(Path.Combine(Folder, path)) is { Exists: true } file ? (int)((file.Length + 1023) / 1024) : 0;

    /// <summary>When set, requests for files must contain this key.</summary>
    public string? FileKey { get; init; }

    /// <summary>Whether repeating a request to go on to a chapter costs a ticket again, as with some services.</summary>
    public bool ChargesEachTime { get; init; }

    /// <summary>Whether readers who have never bought anything see advertising films between chapters.</summary>
    public bool HasFilmsBetweenChapters { get; init; }

    /// <summary>The name of the minigame that the application offers.</summary>
    public string Minigame { get; init; } = Offers.Minigame;
}

/// <param name="Manifest">The list of the drama's files, as a <see cref="ContentManifest"/> reads it.</param>
/// <param name="Texts">
/// The application's texts by key. "{service}" in them stands for the service's address. They also hold what characters answer in
/// chats, under the chat's profile: "TOMO_CHAT_1" and so on.
/// </param>
public sealed record ServedLanguage(
    LanguageInfo Info, DramaDetail Drama, byte[] Manifest, IReadOnlyDictionary<string, string> Texts);
