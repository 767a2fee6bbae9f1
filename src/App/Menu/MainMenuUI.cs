using System.Numerics;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>The main menu: a column of buttons, in which those without an action are hidden.</summary>
public sealed class MainMenuUI : MenuPage
{
    public enum ButtonID
    {
        Restart,
        Seasons,
        Shop,
        Profile,
        Settings,
        Minigame,
        MoreStories,
        Facebook,
        Twitter,
        Instagram,
        VKGroup,
    }

    /// <summary>From top to bottom.</summary>
    private static readonly (ButtonID Id, string Key, string Icon)[] Main =
    [
        (ButtonID.Seasons, MessageKeys.Seasons, Icons.Seasons),
        (ButtonID.Minigame, "MENU_MINIGAME", Icons.Dice),
        (ButtonID.Shop, "MENU_SHOP", Icons.Shop),
        (ButtonID.Profile, "MENU_PROFILE", Icons.Person),
        (ButtonID.Settings, "MENU_SETTINGS", Icons.Sliders),
        (ButtonID.Restart, "BUTTON_RESTART_GAME", Icons.Restart),
        (ButtonID.MoreStories, "MENU_MORE_STORIES", Icons.Book),
    ];

    /// <summary>Names that no language translates.</summary>
    private static readonly (ButtonID Id, string Name)[] Links =
    [
        (ButtonID.Facebook, "Facebook"),
        (ButtonID.VKGroup, "VK"),
        (ButtonID.Twitter, "Twitter"),
        (ButtonID.Instagram, "Instagram"),
    ];

    private readonly Dictionary<ButtonID, Button> _buttons = [];

    public MainMenuUI()
    {
        FadeSlide = new Vector2(-6 * Theme.Step, 0);
        Vertical = Align.Center;
        MaxWidth = 64 * Theme.Step;
        Margin = new Edges(3 * Theme.Step);
        Gap = Theme.Step;
        foreach (var (id, key, icon) in Main)
            Add(_buttons[id] = new MenuButton(key, icon) { Visible = false });
        var links = new Grid { Narrowest = 21 * Theme.Step, Gap = Theme.Step };
        foreach (var (id, name) in Links)
            links.Add(_buttons[id] = Link(name));
        Add(links);
    }

    public override string Code => "mm";
    public override bool ShowsRubies => true;
    public override bool ShowsTickets => true;

    internal Button this[ButtonID id] => _buttons[id];

    /// <summary>Sets what a button does; null hides it.</summary>
    public void SetButton(ButtonID id, Action? clicked, bool badge = false)
    {
        var button = _buttons[id];
        button.Visible = clicked is not null;
        button.Clicked = clicked;
        if (button is MenuButton large)
            large.HasBadge = badge;
    }

    private static Button Link(string name)
    {
        var link = new Button(name, MenuButton.Still) { Padding = default, Height = 7 * Theme.Step, Visible = false };
        link.Caption!.Style = Theme.Small with { Size = 24 };
        return link;
    }
}
