using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>
/// What the local service offers: a folder of content with its "manifest.xml", and what the service knows beside it.
/// </summary>
public sealed record ServedStory(string Folder, DramaDetail Drama)
{
    /// <summary>The texts of the application in each language, by key.</summary>
    public IReadOnlyDictionary<LanguageInfo, IReadOnlyDictionary<string, string>> Texts { get; init; } =
        new Dictionary<LanguageInfo, IReadOnlyDictionary<string, string>>();

    /// <summary>The choices in the story that are paid for.</summary>
    public IReadOnlyList<LocalProduct> PaidChoices { get; init; } = [];

    /// <summary>
    /// What a character answers in a chat, turn by turn; "[MC]" stands for the reader's name. The last line ends the chat.
    /// </summary>
    public IReadOnlyList<string> ChatLines { get; init; } =
    [
        "You are up late as well.",
        "[MC]... I like how that sounds up here, with the lanterns listening.",
        "Let's leave it there for tonight. Mind the steps on your way down."
    ];

    /// <summary>When set, files are only given to those who show this key.</summary>
    public string? FileKey { get; init; }
}
