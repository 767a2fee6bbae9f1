using SkiaSharp;
using Storvane.Host;
using Storvane.Tests;
using Xunit;

namespace Storvane.App.Tests.Start;

public sealed class NoteTests
{
    [Fact]
    public void NotesWaitForTheStoryAndComeOneByOne()
    {
        var loading = new LoadingUI(new CachedWebProvider());
        var screen = new Screen();
        screen.Add(loading);
        using var picture = SKSurface.Create(new SKImageInfo(540, 960));
        loading.SetVisible(true);
        loading.ShowNote("A ticket is back", "The next chapter can leave the station.");
        loading.ShowNote("The last tram", "Your seat has been free for a week. Mira keeps an eye on it.");
        Assert.Equal([], Pass(10));
        loading.ShowStory();
        Assert.Equal(["A ticket is back"], Pass(5));
        Pictures.Save("note", picture.Snapshot());
        Assert.Equal(["The last tram"], Pass(3));
        Assert.Equal([], Pass(6));

        string[] Pass(int seconds)
        {
            for (var frame = 0; frame < 10 * seconds; frame++)
                screen.Update(new Input(), 0.1f);
            Backdrop.Dawn(picture.Canvas, 540, 960);
            screen.Draw(picture.Canvas, 540, 960);
            var titles = screen.All<NoteUI>().Single().All<Label>().Where(label => label is { IsShown: true, Style.Bold: true });
            return [.. titles.Select(label => label.Text)];
        }
    }
}
