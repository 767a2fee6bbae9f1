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
    public void TheSelectedSeasonStaysSelectedAndInert()
    {
        using var stage = Begin();
        var picked = new List<string>();
        stage.Menu.SetSelectedSeason("2");
        stage.Menu.SetSeasons([.. new[] { "1", "2", "3" }.Select(id => new SeasonEntry(id, null, null, () => picked.Add(id)))]);
        stage.Menu.ShowSeasonSelection(closable: false);
        foreach (var season in stage.View.Seasons.All<SeasonItemUI>().Take(2))
            Tap(stage, season);
        Assert.Equal(["1"], picked);
    }

    [Fact]
    public void TheBackKeyIsForWhatLiesInFront()
    {
        using var stage = Begin();
        stage.Story.TextBox.SubmitHandler = _ => { }; // The reader was about to type.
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
        stage.Hand.GoBack();
        Assert.True(stage.View.Modal.HasModals && !name.IsCompleted);
        stage.View.Modal.CloseAll();
        _ = stage.Menu.EditName(closable: true);
        stage.Hand.Do(new Input());
        stage.Hand.GoBack();
        Assert.False(stage.View.Modal.HasModals);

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
        _ = stage.Menu.EditName(closable: false);
        stage.Menu.CloseAll();
        Assert.False(stage.View.Modal.HasModals);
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

        var sliders = stage.View.Settings.All<Slider>().ToList();
        Assert.Equal(0.2f, sliders[0].Value);
        foreach (var slider in sliders)
            stage.Hand.Tap(slider.Box.Right - 1, slider.Box.MidY);
        Tap(stage, stage.View.Settings.All<Toggle>().Single());
        var settings = stage.Menu.Settings;
        Assert.Equal(Enumerable.Repeat(settings, sliders.Count + 1), reported);
        Assert.Equal(
            (1, 1, 1, true), (settings.mainVolume, settings.textBackgroundAlpha, settings.autoModeSpeed, settings.textAnimation));
    }

    [Fact]
    public void TheMenuShowsTheReadersBalancesNameAndLanguage()
    {
        using var stage = Begin();
        stage.Menu.Settings.language = "Русский";
        stage.Menu.NameChanged = stage.Menu.LanguageSelected = text => _heard.Add($"{text}");
        stage.View.ShowMainMenu();
        stage.Hand.Do(new Input());
        Assert.Equal(["48", "3"], stage.View.Balances.All<Label>().Where(label => label.IsShown).Select(label => label.Text));

        Tap(stage, stage.View.MainMenu[ButtonID.Profile]);
        foreach (var question in new[] { "SETTING_CHANGE_NAME", "SETTING_LANGUAGE" })
        {
            Tap(stage, Find(question)!);
            Tap(stage, stage.View.Modal.All<Button>().Last());
        }
        Assert.Equal(["Mira", "Русский"], _heard[^2..]);
        stage.Menu.LockName();
        Assert.Null(Find("SETTING_CHANGE_NAME"));

        Button? Find(string key) => stage.View.Settings.All<Button>()
            .SingleOrDefault(button => button.IsShown && button.Caption?.Text == new LocalizedText(key));
    }

    [Fact]
    public void OnlyWhoAgreesBeginsTheStoryAnew()
    {
        using var stage = Begin();
        stage.Menu.RestartGame = () => _heard.Add("anew");
        stage.View.ShowMainMenu();
        Tap(stage, stage.View.MainMenu[ButtonID.Restart]);
        stage.Hand.GoBack();
        Assert.Equal(["opened"], _heard);
        Tap(stage, stage.View.MainMenu[ButtonID.Restart]);
        Tap(stage, stage.View.Modal.All<Button>().Last());
        Assert.Equal(["opened", "anew"], _heard);
    }

    [Fact]
    public void NothingOfTheMenuLiesOverTheBacklog()
    {
        using var stage = Begin();
        stage.Menu.ShowRubyCounter(true);
        stage.Hand.Do(new Input());
        Assert.True(stage.View.Balances.Visible);
        stage.Menu.SetButtonsVisible(false);
        stage.Hand.Do(new Input());
        Assert.DoesNotContain(stage.View.All<Button>(), button => button.IsShown);
    }

    [Fact]
    public void AFilmForPointsWaitsForItsTime()
    {
        using var stage = Begin();
        stage.Fill().Menu.SetVideoButton(() => _heard.Add("film"));
        Tap(stage, stage.View.VideoButton);
        Assert.Empty(_heard);
        _ = stage.Menu.UpdateUserStatus(stage.Menu.LastStatus! with { NextVideoBonus = 0 });
        Tap(stage, stage.View.VideoButton);
        Assert.Equal(["film"], _heard);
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
