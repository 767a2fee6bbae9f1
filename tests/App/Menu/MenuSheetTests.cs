using SkiaSharp;
using Storvane.Host;
using Storvane.Player;
using Storvane.Tests;
using Xunit;

namespace Storvane.App.Tests.Menu;

/// <summary>Every page and dialog of the menu side by side, to be looked at.</summary>
public sealed class MenuSheetTests
{
    private static readonly Action<MenuStage>[] States =
    [
        stage =>
        {
            stage.Fill();
            stage.Menu.ShowRubyCounter(true);
            stage.Menu.ShowTicketCounter(true);
            stage.View.DebugText = "lantern-hill, 3-petals, step 12";
        },
        stage => stage.View.ShowMainMenu(),
        stage => stage.Fill().View.ShowMainMenu(),
        stage => Press(stage, MainMenuUI.ButtonID.Settings),
        stage => Press(stage, MainMenuUI.ButtonID.Profile),
        stage => Press(stage.Fill(), MainMenuUI.ButtonID.Settings),
        stage => Press(stage.Fill(), MainMenuUI.ButtonID.Seasons),
        stage => stage.Fill().Menu.ShowShop(ShopTab.Ruby),
        stage => stage.Fill().Menu.ShowShop(ShopTab.Exchange),
        stage => stage.Menu.ShowShop(ShopTab.Ticket),
        stage => Press(stage, MainMenuUI.ButtonID.Restart),
        stage => stage.Menu.EditName(closable: true),
        stage => stage.View.Modal.ShowList(new LocalizedText("CHOOSE_LANGUAGE"), MenuStage.Languages, MenuStage.Languages[1]),
        stage => stage.Menu.ShowLoginBonus(0, 5),
        stage => stage.Menu.ShowEpisodeBonus(0, 1, "1"),
        stage => stage.Menu.CheckRequiredAssets(0, 10, 0),
        stage => stage.View.Modal.ShowReview(),
        stage => stage.View.Modal.ShowAd(MenuStage.Picture.Make(500, 900)),
        stage => stage.View.Modal.Ask<bool>(answer => Announcement("WELCOME_TITLE", "WELCOME_TEXT", answer), true),
        stage => stage.View.Modal.Ask<bool>(answer => Announcement(null, null, answer), true),
    ];

    [Theory]
    [InlineData("English", "en", "upright", 540, 960)]
    [InlineData("Русский", "ru", "upright", 540, 960)]
    [InlineData("日本語", "ja", "upright", 540, 960)]
    [InlineData("English", "en", "wide", 960, 540)]
    [InlineData("Русский", "ru", "wide", 960, 540)]
    [InlineData("日本語", "ja", "wide", 960, 540)]
    [InlineData("English", "en", "narrow", 300, 960)]
    [InlineData("Русский", "ru", "narrow", 300, 960)]
    [InlineData("日本語", "ja", "narrow", 300, 960)]
    public void ShowsEveryPageAndDialog(string language, string code, string shape, int width, int height)
    {
        using var sheet = new ScreenSheet(States.Length, width, height);
        foreach (var state in States)
        {
            using var stage = new MenuStage(language);
            var screen = new Screen();
            screen.Add(stage.Story, stage.View);
            sheet.Look(screen);
            state(stage);
            sheet.Add(screen);
            Assert.DoesNotContain(screen.All<Label>(), label => label.IsShown && label.Text.Contains('_'));
        }
        sheet.Save($"menu-{shape}-{code}");
    }

    private static ModalAnnouncement Announcement(string? title, string? text, Action<bool> answer) =>
        new(new LocalizedText(title), new LocalizedText(text), Task.FromResult<Texture?>(MenuStage.Picture.Make(500, 900)), answer);

    private static void Press(MenuStage stage, MainMenuUI.ButtonID id)
    {
        stage.View.ShowMainMenu();
        stage.View.MainMenu[id].Clicked!();
    }
}
