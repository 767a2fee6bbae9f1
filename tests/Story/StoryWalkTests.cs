using Storvane.Host;
using Storvane.Player.Commands;
using Storvane.Tests;
using Xunit;

namespace Storvane.Samples.Story.Tests;

/// <summary>Reads the story in its window, from the harbour to the hill. Needs a screen; a virtual one will do.</summary>
public sealed class StoryWalkTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory().FullName;
    private readonly LogLines _complaints = new(LogLevel.Warning);

    [Fact]
    public void EveryLineCanBeReadAndEveryChoiceTaken()
    {
        using var reader = new Reader(new Folders(_folder), 0, "Ada");
        while (reader.TurnPage()) { }
        var read = string.Join('\n', reader.Pages);
        Assert.All(LinesOfTheScript("Ada"), line => Assert.Contains(line, read));
    }

    [Fact]
    public void TheStoryWaitsWhereItWasLeftAndSpeaksOtherLanguages()
    {
        string page;
        using (var reader = new Reader(new Folders(_folder), 1, "Ада"))
        {
            // A dialog's answer, too, leads to a place that can be left.
            reader.ReadTo("Ни марки, ни отправителя");
            page = reader.Look();
        }
        using (var reader = new Reader(new Folders(_folder), 1, "Ада"))
        {
            Assert.Equal(page, reader.Look());
            reader.ChangeLanguage(2);
            reader.ReadTo("Адаさん");
        }
    }

    public void Dispose()
    {
        Assert.DoesNotContain(_complaints, line => !line.StartsWith("No sound can be heard", StringComparison.Ordinal));
        _complaints.Dispose();
        Directory.Delete(_folder, true);
    }

    private static IEnumerable<string> LinesOfTheScript(string player) =>
        from file in Directory.GetFiles(Path.Combine(AppContext.BaseDirectory, "Script"), "*.story")
        from step in ScriptReader.Read("", File.ReadAllText(file), 0).states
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
}
