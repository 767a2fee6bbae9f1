using Storvane.Host;
using Storvane.Player.Commands;
using Storvane.Tests;
using Xunit;

namespace Storvane.Samples.Story.Tests;

/// <summary>Reads the story in its window, from the harbour to the hill. Needs a screen; a virtual one will do.</summary>
public sealed class StoryWalkTests(StoryWalkTests.MadeStory story) : IClassFixture<StoryWalkTests.MadeStory>, IDisposable
{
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
        var lines = StoryFolder.Seasons[season].Chapters.SelectMany(chapter => LinesOf(chapter, "Ada"));
        Assert.All(lines, line => Assert.Contains(line, read));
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

    private static IEnumerable<string> LinesOf(string chapter, string player) =>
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
        select line.Replace("<variable player/>", player).Replace("<variable cat/>", "Cinder");

    /// <summary>The story's folder, shared by all tests, because its pictures and sounds take long to make.</summary>
    public sealed class MadeStory : IDisposable
    {
        public string Folder { get; } = Directory.CreateTempSubdirectory().FullName;

        public void Dispose() => Directory.Delete(Folder, true);
    }
}
