using Storvane.Host;
using Storvane.Player;
using SliderID = Storvane.App.GameSettingsUI.SliderID;

namespace Storvane.App;

/// <summary>The settings, and the reader's name and language.</summary>
public sealed partial class MenuController
{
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
