using Storvane.Host;
using Storvane.Player;
using ButtonID = Storvane.App.MainMenuUI.ButtonID;

namespace Storvane.App;

/// <summary>The main menu's buttons, and the page of seasons that one of them opens.</summary>
public sealed partial class MenuController
{
    private SocialLinks? _links;
    private bool _hasSeasons;
    private int _minigameBadge;
    private Action? _onMinigames;

    /// <summary>Called when the reader has confirmed to begin the story anew.</summary>
    public Action RestartGame { get; set; } = NotImplemented;

    public void SetSocialLinks(SocialLinks? links)
    {
        _links = links;
        UpdateMainMenu();
    }

    /// <summary>A story has seasons when there are several to choose from.</summary>
    public void SetSeasons(IReadOnlyList<SeasonEntry>? seasons)
    {
        _view.Seasons.SetSeasons(seasons);
        _hasSeasons = seasons?.Count > 1;
        UpdateMainMenu();
    }

    public void SetSelectedSeason(string? id) => _view.Seasons.SelectSeason(id);

    /// <param name="closable">False to keep the page open until the reader has chosen a season.</param>
    public void ShowSeasonSelection(bool closable) => _view.ShowSeasonSelection(closable);

    /// <summary>Gives the minigame's button its action; its badge shows until it is first pressed.</summary>
    public void SetMinigames(int badgeCount, Action? onMinigames)
    {
        (_minigameBadge, _onMinigames) = (badgeCount, onMinigames);
        UpdateMainMenu();
    }

    private void UpdateMainMenu()
    {
        var menu = _view.MainMenu;
        menu.SetButton(ButtonID.Restart, () => MainThread.LetRun(AskToRestart()));
        menu.SetButton(ButtonID.Seasons, _hasSeasons ? () => ShowSeasonSelection(closable: true) : null);
        menu.SetButton(ButtonID.Shop, () => MainThread.LetRun(ShowShop(ShopTab.Ruby)));
        menu.SetButton(ButtonID.Profile, _hasSeasons ? null : () => OpenSettings(SettingsSections.User));
        menu.SetButton(ButtonID.Settings, () => OpenSettings(_hasSeasons ? SettingsSections.General : SettingsSections.Game));
        menu.SetButton(ButtonID.Minigame, _onMinigames is null ? null : OpenMinigame, badge: _minigameBadge > 0);
        menu.SetButton(ButtonID.MoreStories, HasMoreStories ? Tracked("gl_url", OpenMoreStories) : null);
        SetSocialButton(ButtonID.Facebook, "fb", _links?.SocialPageUrl, _links?.SocialPageAppLink);
        SetSocialButton(ButtonID.VKGroup, "vk", _links?.VkUrl, null);
        SetSocialButton(ButtonID.Twitter, "twitter", _links?.TwitterUrl, _links?.TwitterAppLink);
        // The statistics have always known this button by that name.
        SetSocialButton(ButtonID.Instagram, "newsvk", _links?.InstagramUrl, _links?.InstagramAppLink);
    }

    private void SetSocialButton(ButtonID id, string metric, string? url, string? appLink) =>
        _view.MainMenu.SetButton(id, string.IsNullOrEmpty(url) ? null : Tracked(metric, () => MainThread.LetRun(OpenApp(appLink, url))));

    private Action Tracked(string metric, Action action) => () =>
    {
        _analytics?.TrackMetric("click", metric);
        action();
    };

    private void OpenMinigame()
    {
        _minigameBadge = 0;
        UpdateMainMenu();
        _onMinigames?.Invoke();
    }

    private async Task AskToRestart()
    {
        if (await ShowConfirm(new LocalizedText("BUTTON_RESTART_GAME"), new LocalizedText("EPISODE_DATA_RESET")))
            RestartGame();
    }
}
