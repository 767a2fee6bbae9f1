using System.Text.RegularExpressions;
using Storvane.Host;
using Storvane.Player.Commands;
using Storvane.Tests;
using Xunit;

namespace Storvane.Samples.Story.Tests;

/// <summary>Reads the story in its window, from the harbour to the hill. Needs a screen; a virtual one will do.</summary>
public sealed partial class StoryWalkTests(StoryWalkTests.MadeStory story) : IClassFixture<StoryWalkTests.MadeStory>, IDisposable
{
    /// <summary>What a chapter of each season says about the reader's last choices in the chapter before.</summary>
    private static readonly string[][] Remembered =
    [
        ["Ada, who doesn’t carry letters", "one match and one “please”"],
        ["You can put your hands down"]
    ];

    private readonly string _folder = Directory.CreateTempSubdirectory().FullName;
    private readonly LogLines _complaints = new(LogLevel.Warning);

    public static TheoryData<int> Seasons => [.. Enumerable.Range(0, StoryFolder.Seasons.Length)];

    [Theory]
    [MemberData(nameof(Seasons))]
    public void EveryLineOfASeasonCanBeReadAndEveryChoiceTaken(int season)
    {
        using var reader = Open(0, "Ada", season);
        while (reader.TurnPage()) { }
        var read = string.Join('\n', reader.Pages);
        Assert.All(StoryFolder.Seasons[season].Chapters.SelectMany(LinesOf), line => Assert.Contains(line, read));
        Assert.All(Remembered[season], words => Assert.Contains(words, read));
    }

    [Fact]
    public void TheStoryWaitsWhereItWasLeftAndSpeaksOtherLanguages()
    {
        List<string> read;
        using (var reader = Open(1, "Ада"))
        {
            // The place is also saved when the reader leaves right after answering a dialog.
            reader.ReadTo("Ни марки, ни отправителя");
            read = reader.Pages;
        }
        using (var reader = Open(1, "Ада"))
        {
            Assert.DoesNotContain(reader.Look(), read);
            reader.ChangeLanguage(2);
            reader.ReadTo("Адаさん");
        }
    }

    public void Dispose()
    {
        _complaints.Dispose();
        Directory.Delete(_folder, true);
        var unexpected = _complaints.Distinct().Where(line => !line.StartsWith("No sound card", StringComparison.Ordinal)).ToList();
        Assert.True(unexpected is [], string.Join('\n', unexpected));
    }

    private Reader Open(int language, string name, int season = 0) => new(new Folders(_folder), story.Folder, language, name, season);

    /// <summary>Without the words that depend on the reader.</summary>
    private static IEnumerable<string> LinesOf(string chapter) =>
        from step in ScriptReader.Read("", File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Script", chapter + ".story")), 0).states
        from command in step.commands
        let line = command switch
        {
            Text { disableTyping: true } written => written.text!.Replace("<i>", "").Replace("</i>", ""),
            Text text => text.text,
            Choice choice => choice.text,
            Popup popup => popup.text,
            PopupYesNo question => question.text,
            AIChat chat => chat.text,
            _ => null
        }
        where line is not null
        from part in Variable().Split(line)
        select part;

    [GeneratedRegex(@"<variable \w+/>")]
    private static partial Regex Variable();

    /// <summary>The story's folder, shared by all tests, because its pictures and sounds take long to make.</summary>
    public sealed class MadeStory : IDisposable
    {
        public string Folder { get; } = Directory.CreateTempSubdirectory().FullName;

        public void Dispose() => Directory.Delete(Folder, true);
    }
}
