using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>A large, quiet button of the menu, which may carry a small light when there is something new behind it.</summary>
internal sealed class MenuButton : Button
{
    /// <summary>Slightly transparent, so that a little of the story shows through.</summary>
    public static readonly ButtonLook Still =
        new(new Surface(Theme.Deep.WithAlpha(0xF0), Theme.Radius) { Edge = Theme.Mist.WithAlpha(0x28) }, Theme.Paper);

    private readonly Overlay _badge = new()
    {
        Background = new Surface(Theme.Amber, Theme.Step),
        Width = 1.5f * Theme.Step,
        Height = 1.5f * Theme.Step,
        Vertical = Align.Center,
        Visible = false,
    };

    public MenuButton(string text, string icon) : base(Still)
    {
        MinHeight = 10 * Theme.Step;
        Padding = new Edges(3 * Theme.Step, Theme.Step);
        Visible = false;
        var label = new Label(text, Theme.Body with { LineHeight = 1.2f }) { Grow = 1, Vertical = Align.Center };
        LocalizedText.LocalizeLabel(label);
        var row = new Row { Gap = 2.5f * Theme.Step, Vertical = Align.Center };
        row.Add(new Icon(icon, Theme.Mist), label, _badge);
        Add(row);
    }

    public bool HasBadge
    {
        set => _badge.Visible = value;
    }
}
