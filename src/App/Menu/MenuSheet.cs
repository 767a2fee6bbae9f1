using System.Numerics;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>A menu page on a sheet of its own: a title between the buttons for going back and for closing, and the content below.</summary>
public abstract class MenuSheet : MenuPage
{
    private readonly Label _title;
    private readonly Button _back = Button.WithIcon(Icons.Back, ButtonLook.Quiet);
    private readonly Button _close = Button.WithIcon(Icons.Close, ButtonLook.Quiet);

    protected MenuSheet(string titleKey)
    {
        Background = Theme.Panel;
        Padding = new Edges(3 * Theme.Step, 2 * Theme.Step, 3 * Theme.Step, Theme.Padding);
        Gap = 2 * Theme.Step;
        MaxWidth = 88 * Theme.Step;
        // Leaves room for the balances above.
        Margin = new Edges(3 * Theme.Step, 13 * Theme.Step, 3 * Theme.Step, 3 * Theme.Step);
        Vertical = Align.Start;
        TakesHits = true;
        FadeSlide = new Vector2(8 * Theme.Step, 0);

        _title = new Label("", Theme.Title) { Wraps = false, MinSize = Theme.SmallText, Grow = 1, Vertical = Align.Center };
        Title = titleKey;
        // Aligns the icons of the buttons with the edges of the content below.
        var head = new Row { Gap = Theme.Step, Margin = new Edges(-2 * Theme.Step, 0) };
        head.Add(_back, _title, _close);
        Add(head);
    }

    public Action? BackClicked
    {
        set => _back.Clicked = value;
    }

    public Action? CloseClicked
    {
        set => _close.Clicked = value;
    }

    /// <summary>The key of its title.</summary>
    protected string Title
    {
        set
        {
            LocalizedText.Unregister(_title);
            _title.Text = value;
            LocalizedText.LocalizeLabel(_title);
        }
    }

    public override bool IsClosable => _close.Visible;

    public override void SetBackButtonVisible(bool visible)
    {
        _back.Visible = visible;
        _title.Margin = new Edges(visible ? 0 : 2 * Theme.Step, 0, 0, 0);
    }

    public void SetCloseButtonVisible(bool visible) => _close.Visible = visible;
}
