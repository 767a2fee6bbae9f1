using Storvane.Player;
using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>The languages of the story, in the order of its script's lines, and the texts beside the script.</summary>
internal static class Languages
{
    public static readonly LanguageInfo[] All = [new(1, "English", "1", "en"), new(2, "Русский", "1", "ru"), new(3, "日本語", "1", "ja")];

    /// <summary>
    /// All texts outside the chapters, by key: the story's own, and those that the application says in the story's words instead of its
    /// <c>BuiltInTexts</c>. Their files have lines such as <c>KEY | English | Русский | 日本語</c>.
    /// </summary>
    public static IReadOnlyDictionary<string, string> Texts(string folder, int language) => new[] { "texts.txt", "application.txt" }
        .SelectMany(file => File.ReadLines(Path.Combine(folder, file)))
        .Where(line => line.Length > 0)
        .Select(line => line.Split('|', StringSplitOptions.TrimEntries))
        .ToDictionary(parts => parts[0], parts => parts.Length > language + 1
            ? StoryText.KeepTogether(parts[language + 1]).Replace("\\n", "\n")
            : throw new ScriptException([$"the text {parts[0]} has no translation for {All[language].Title}"]));
}
