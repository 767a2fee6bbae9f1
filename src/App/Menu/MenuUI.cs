using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>
/// The menu over the story: its buttons and the balances, one page at a time, and the menu's dialogs.
/// It holds no data of the account; <see cref="MenuController"/> fills it.
/// </summary>
public sealed class MenuUI : Overlay
{
    private const float NarrowWidth = 60 * Theme.Step;
    private const float LightDimming = 0.4f;

    private readonly CrashReportMetadata _crashReport;
    private readonly Column _buttons = new() { Gap = Theme.Step, FadeTime = Theme.Gentle };
    private readonly Veil _fade = new();
    private readonly Button _closeMainMenu;
    private readonly Label _debugText = new("", Theme.Small)
    {
        Visible = false,
        Margin = new Edges(Theme.Step, 0),
        Horizontal = Align.Start,
        Vertical = Align.End,
    };
    private MenuPage? _page;
    private bool _backToMainMenu;

    public MenuUI(CrashReportMetadata crashReport)
    {
        _crashReport = crashReport;
        var home = SmallButton(Icons.Home, ShowMainMenu);
        home.Horizontal = VideoButton.Horizontal = Align.Start;
        _buttons.Add(home, VideoButton);
        _closeMainMenu = SmallButton(Icons.Close, CloseByReader);
        _closeMainMenu.FadeTime = Theme.Gentle;
        foreach (var corner in (Control[])[_buttons, _closeMainMenu])
            (corner.Margin, corner.Horizontal, corner.Vertical) = (new Edges(3 * Theme.Step), Align.Start, Align.Start);
        foreach (var page in (MenuSheet[])[Settings, Shop, Seasons])
            (page.BackClicked, page.CloseClicked) = (ShowMainMenu, CloseByReader);
        Add(_buttons, _fade, MainMenu, _closeMainMenu, Settings, Shop, Seasons, Balances, _debugText, Modal);
    }

    public MainMenuUI MainMenu { get; } = new();
    public SettingsUI Settings { get; } = new();
    public ShopUI Shop { get; } = new();
    public SeasonSelectionUI Seasons { get; } = new();
    public MenuModalUI Modal { get; } = new();
    public VideoAdsBtnUI VideoButton { get; } = new();
    public ShopHeaderUI Balances { get; } = new()
    {
        Margin = new Edges(3 * Theme.Step),
        Horizontal = Align.End,
        Vertical = Align.Start,
    };

    /// <summary>A text for testers, in a corner over the pages.</summary>
    public string DebugText
    {
        set
        {
            _debugText.Text = value;
            _debugText.Visible = true;
        }
    }

    /// <summary>Called for each page that opens.</summary>
    public Action? Opened { get; set; }

    /// <summary>Called when no page is open any more; true when the reader closed it.</summary>
    public Action<bool>? Closed { get; set; }

    /// <summary>Called when the reader wants to leave the program and has confirmed it.</summary>
    public Action? Exit { get; set; }

    /// <summary>Asked about the back key when neither a dialog nor a page takes it.</summary>
    public Func<bool>? Back { get; set; }

    /// <summary>Whether the menu's buttons, and with them the balances, show while the story is read.</summary>
    public bool ButtonsVisible { get; set; } = true;

    /// <summary>Whether the rubies show while the story is read.</summary>
    public bool ShowRubies { get; set; }

    /// <summary>Whether the tickets show while the story is read.</summary>
    public bool ShowTickets { get; set; }

    /// <summary>A page is open that the reader can close.</summary>
    public bool IsOpen => _page is not null && (_page.IsClosable || _backToMainMenu);

    /// <summary>A page is open that has nothing to do with the story behind it.</summary>
    public bool HidesStory => _page is { ShowsStory: false };

    /// <summary>Gives a minigame its place: over the menu's pages, but under its dialogs.</summary>
    public void AddMinigame(Control game) => Insert(Children.Count - 1, game);

    public void ShowMainMenu() => Open(MainMenu, backToMainMenu: false);

    public void ShowShop(ShopTab tab)
    {
        Shop.SelectTab(tab);
        if (_page != Shop)
            Open(Shop, backToMainMenu: _page == MainMenu);
    }

    public void ShowSettings(SettingsSections sections)
    {
        Settings.Sections = sections;
        Open(Settings, backToMainMenu: true);
    }

    /// <param name="closable">False to keep the page open until the reader has chosen a season.</param>
    public void ShowSeasonSelection(bool closable)
    {
        Seasons.SetCloseButtonVisible(closable);
        Open(Seasons, backToMainMenu: _page == MainMenu);
    }

    /// <summary>Closes the open page, if there is one.</summary>
    public void Hide(bool byReader)
    {
        _crashReport.SetUi("");
        if (_page is null)
            return;
        Show(null);
        _backToMainMenu = false;
        Closed?.Invoke(byReader);
    }

    /// <summary>Dialogs come first, then pages, then whatever the story has open; at last it asks whether to leave.</summary>
    protected override bool GoBack()
    {
        if (base.GoBack())
            return true;
        if (_backToMainMenu)
            ShowMainMenu();
        else if (IsOpen)
            CloseByReader();
        else if (Back?.Invoke() != true)
        {
            if (Exit is null)
                return false;
            MainThread.LetRun(AskToLeave());
        }
        return true;
    }

    protected override void Tick(Input input, float seconds)
    {
        _buttons.Visible = ButtonsVisible && _page is null;
        _closeMainMenu.Visible = _page == MainMenu;
        var dimming = HidesStory ? 1 : LightDimming;
        _fade.BackgroundOpacity += (dimming - _fade.BackgroundOpacity) * Math.Min(1, seconds / Theme.Quick);
        Balances.ShowsRefill = Box.Width > NarrowWidth;
        if (_page is { ShowsStory: false } page)
            Balances.Show(page.ShowsRubies, page.ShowsTickets);
        else
            Balances.Show(ShowRubies && ButtonsVisible, ShowTickets && ButtonsVisible);
        base.Tick(input, seconds);
    }

    private void CloseByReader() => Hide(byReader: true);

    private void Open(MenuPage page, bool backToMainMenu)
    {
        page.SetBackButtonVisible(backToMainMenu);
        _crashReport.SetUi(page.Code);
        Opened?.Invoke();
        Show(page);
        _backToMainMenu = backToMainMenu;
    }

    private void Show(MenuPage? page)
    {
        if (_page is not null)
            _page.Visible = false;
        _page = page;
        if (page is not null)
            page.Visible = true;
        _fade.Visible = page is not null;
    }

    private async Task AskToLeave()
    {
        if (await Modal.ShowConfirm(null, new LocalizedText("TXT_CONFIRM_EXIT")))
            Exit?.Invoke();
    }

    private static Button SmallButton(string icon, Action clicked)
    {
        var button = new Button(ButtonLook.Glass, clicked) { Width = 7 * Theme.Step, Height = 7 * Theme.Step };
        button.Add(new Icon(icon, Theme.Paper, 4 * Theme.Step));
        return button;
    }
}
