using SkiaSharp;
using Storvane.Host;

namespace Storvane.App;

/// <summary>A large, quiet button of the menu, which may carry a small light when there is something new behind it.</summary>
internal sealed class MenuButton : Button
{
    private static readonly ButtonLook Still = new(new Surface(Theme.Night.WithAlpha(0x80), Theme.Radius), Theme.Paper);

    private readonly Overlay _badge = new()
    {
        Background = new Surface(Theme.Amber, Theme.Step),
        Width = 1.5f * Theme.Step,
        Height = 1.5f * Theme.Step,
        Vertical = Align.Center,
        Visible = false,
    };

    public MenuButton(string text, string? icon) : base(Still)
    {
        Height = 10 * Theme.Step;
        Padding = new Edges(3 * Theme.Step, 0);
        Visible = false;
        Text = new Label(text, Theme.Body) { Wraps = false, MinSize = 18, Grow = 1, Vertical = Align.Center };
        var row = new Row { Gap = 2.5f * Theme.Step };
        if (icon is not null)
            row.Add(new Icon(icon, Theme.Mist));
        row.Add(Text, _badge);
        Add(row);
    }

    public Label Text { get; }

    public bool HasBadge
    {
        set => _badge.Visible = value;
    }
}
