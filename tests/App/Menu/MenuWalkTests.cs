using Storvane.Host;
using Storvane.Player;
using Storvane.Tests;
using Xunit;
using ButtonID = Storvane.App.MainMenuUI.ButtonID;

namespace Storvane.App.Tests.Menu;

/// <summary>Goes through the menu as a reader does, with the pointer and with the back key.</summary>
public sealed class MenuWalkTests
{
    private readonly List<string> _heard = [];

    [Theory]
    [InlineData(ButtonID.Seasons)]
    [InlineData(ButtonID.Shop)]
    [InlineData(ButtonID.Settings)]
    [InlineData(ButtonID.Profile)]
    public void EveryPageLeadsBackByClickAndByKey(ButtonID button)
    {
        using var stage = Begin();
        if (button != ButtonID.Profile) // With seasons it is a part of the settings.
            stage.Fill();
        var (view, menu) = (stage.View, stage.View.MainMenu);
        Control page = button switch { ButtonID.Seasons => view.Seasons, ButtonID.Shop => view.Shop, _ => view.Settings };

        Tap(stage, view.All<Button>().First());
        Tap(stage, menu[button]);
        Assert.True(page.IsShown && !menu.Visible);
        Tap(stage, page.All<Button>().First());
        Assert.True(menu.IsShown && !page.Visible);

        Tap(stage, menu[button]);
        Assert.True(stage.Hand.GoBack());
        Assert.True(menu.IsShown);
        Assert.DoesNotContain("closed", _heard);
        Assert.True(stage.Hand.GoBack());
        Assert.False(view.IsOpen);

        view.ShowMainMenu();
        Tap(stage, menu[button]);
        Tap(stage, page.All<Button>().ElementAt(1));
        Assert.False(view.IsOpen);
        Assert.Equal(2, _heard.Count(heard => heard == "closed"));
    }

    [Fact]
    public void TheBackKeyIsForWhatLiesInFront()
    {
        using var stage = Begin();
        var storyTakesIt = true;
        stage.Menu.Back = () => storyTakesIt;
        stage.Menu.Exit = () => _heard.Add("left");
        stage.View.ShowMainMenu();
        var language = stage.View.Modal.ShowList("", MenuStage.Languages);
        Tap(stage, stage.View.Modal.All<DropDown>().Single());
        stage.Hand.GoBack(); // out of the open list
        Assert.False(language.IsCompleted);
        stage.Hand.GoBack();
        Assert.True(language.IsCompleted);
        var name = stage.Menu.EditName(closable: false);
        stage.Hand.GoBack(); // out of the field
        stage.Hand.GoBack();
        Assert.True(stage.View.Modal.HasModals && !name.IsCompleted);
        stage.View.Modal.CloseAll();

        stage.Hand.GoBack();
        Assert.False(stage.View.IsOpen);
        stage.Hand.GoBack();
        Assert.False(stage.View.Modal.HasModals);
        storyTakesIt = false;
        stage.Hand.GoBack();
        Tap(stage, stage.View.Modal.All<Button>().Last());
        Assert.Equal(["opened", "closed", "left"], _heard);
    }

    [Fact]
    public void ASeasonThatHasToBeChosenCanOnlyBeChosen()
    {
        using var stage = Begin();
        stage.Fill().Menu.ShowSeasonSelection(closable: false);
        Assert.False(stage.Hand.GoBack());
        Assert.True(stage.View.Seasons.IsShown);
        Assert.DoesNotContain(stage.View.Seasons.All<Button>().Take(2), button => button.Visible);
        stage.Menu.CloseAll();
        Assert.Equal(["opened", "closed by the program"], _heard);
    }

    [Fact]
    public void SettingsAreReportedAsTheReaderChangesThemAndOnlyThen()
    {
        using var stage = Begin();
        var reported = new List<LocalUserSettings>();
        stage.Menu.SettingsChanged = reported.Add;
        stage.Menu.Settings = new LocalUserSettings { mainVolume = 0.2f, textAnimation = false };
        for (var visit = 0; visit < 2; visit++)
        {
            stage.View.ShowMainMenu();
            Tap(stage, stage.View.MainMenu[ButtonID.Settings]);
        }
        Assert.Empty(reported);

        var volume = stage.View.Settings.All<Slider>().First();
        Assert.Equal(0.2f, volume.Value);
        stage.Hand.Do(new Input());
        stage.Hand.Tap(volume.Box.Right - 1, volume.Box.MidY);
        Tap(stage, stage.View.Settings.All<Toggle>().Single());
        Assert.Equal([stage.Menu.Settings, stage.Menu.Settings], reported);
        Assert.Equal((1, true), (stage.Menu.Settings.mainVolume, stage.Menu.Settings.textAnimation));
    }

    [Fact]
    public void ATapOnTheReadersIdCopiesIt()
    {
        using var window = new Window(new FrameLoop(), "Menu", 90, 160); // has the clipboard
        using var stage = Begin();
        stage.View.ShowMainMenu();
        Tap(stage, stage.View.MainMenu[ButtonID.Profile]);
        Tap(stage, stage.View.Settings.User.All<Button>().First());
        Assert.Equal("8b1f0c52-4417", Desktop.Clipboard);
    }

    private MenuStage Begin()
    {
        var stage = new MenuStage();
        stage.Menu.MenuOpened = () => _heard.Add("opened");
        stage.Menu.MenuClosed = byReader => _heard.Add(byReader ? "closed" : "closed by the program");
        return stage;
    }

    private static void Tap(MenuStage stage, Control control)
    {
        for (var frame = 0; frame < 10; frame++)
            stage.Hand.Do(new Input()); // until what has just opened stands still
        stage.Hand.Tap(control);
    }
}
