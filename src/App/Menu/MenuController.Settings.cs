using Storvane.Host;
using Storvane.Player;
using ButtonID = Storvane.App.MainMenuUI.ButtonID;
using SliderID = Storvane.App.GameSettingsUI.SliderID;

namespace Storvane.App;

/// <summary>The main menu, the settings, the reader's name and language, and the review prompt.</summary>
public sealed partial class MenuController
{
    private const int ReviewPause = 7 * 24 * 60 * 60;
    private const int PerfectReviewPause = 9 * ReviewPause;

    private SocialLinks? _links;
    private bool _hasSeasons;
    private int _minigameBadge;
    private Action? _onMinigames;
    private bool _nameLocked;

    /// <summary>The settings that the menu changes. It doesn't save them: see <see cref="SettingsChanged"/>.</summary>
    public LocalUserSettings Settings { get; set; } = new();

    /// <summary>The names of the languages to choose from.</summary>
    public IReadOnlyList<string> Languages { get; set; } = [];

    public string? PlayerName { get; set; }

    /// <summary>How many characters the reader's name may have.</summary>
    public int MaxNameSize { get; set; } = 10;

    /// <summary>Called with the chosen language, or null when the reader chose none.</summary>
    public Action<string?> LanguageSelected { get; set; } = _ => NotImplemented();

    /// <summary>Called with the name that the reader typed, or null when they typed none.</summary>
    public Action<string?> NameChanged { get; set; } = _ => NotImplemented();

    /// <summary>Called after each change.</summary>
    public Action<LocalUserSettings> SettingsChanged { get; set; } = _ => NotImplemented();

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

    /// <summary>From now on the reader can't change the name.</summary>
    public void LockName()
    {
        _nameLocked = true;
        SetupProfile();
    }

    /// <summary>Asks for the reader's name, unless that is locked, and reports it to <see cref="NameChanged"/>.</summary>
    public async Task EditName(bool closable) =>
        NameChanged(_nameLocked
            ? PlayerName
            : await _view.Modal.ShowNameInput(new LocalizedText("SETTING_NAME"), PlayerName, MaxNameSize, closable));

    /// <summary>Asks now and then for a review; the answer is the number of stars, 0 for none.</summary>
    public async Task<int> ShowReview()
    {
        var now = UnixNow;
        var elapsed = now - Settings.lastAskedForReviewTime;
        Settings.lastAskedForReviewTime = now;
        Settings.userReviewedAsPerfect &= elapsed <= PerfectReviewPause;
        SettingsChanged(Settings);
        if (elapsed < ReviewPause || Settings.userReviewedAsPerfect)
            return 0;

        var stars = await _view.Modal.ShowReview();
        if (stars > 0)
            _analytics?.TrackReview(stars);
        if (stars == ModalReview.Most)
        {
            Settings.userReviewedAsPerfect = true;
            SettingsChanged(Settings);
            OpenUrl(_links?.StoreUrl);
        }
        else if (stars > 0)
        {
            await ShowMessage(null, new LocalizedText("REVIEW_THANK_YOU_MESSAGE"));
        }
        return stars;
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

    private void OpenSettings(SettingsSections sections)
    {
        SetupSettings();
        SetupProfile();
        _view.ShowSettings(sections);
    }

    private void SetupSettings()
    {
        var (page, now) = (_view.Settings.Game, Settings);
        page.SetSlider(SliderID.MainVolume, now.mainVolume, value => Change(() => now.mainVolume = value));
        page.SetSlider(SliderID.TextBackgroundAlpha, now.textBackgroundAlpha, value => Change(() => now.textBackgroundAlpha = value));
        page.SetSlider(SliderID.AutoModeSpeed, now.autoModeSpeed, value => Change(() => now.autoModeSpeed = value));
        page.SetTextAnimation(now.textAnimation, value => Change(() => now.textAnimation = value));

        void Change(Action change)
        {
            change();
            SettingsChanged(now);
        }
    }

    private void SetupProfile()
    {
        var page = _view.Settings.User;
        if (LastStatus?.UserId is { } id)
            page.SetUserId(id);
        page.SetButton(UserSettingsUI.ButtonID.ChangeName, _nameLocked ? null : () => MainThread.LetRun(EditName(closable: true)));
        page.SetButton(UserSettingsUI.ButtonID.Language, () => MainThread.LetRun(ChooseLanguage()));
    }

    private async Task ChooseLanguage() =>
        LanguageSelected(await _view.Modal.ShowList(new LocalizedText("CHOOSE_LANGUAGE"), Languages, Settings.language));
}
