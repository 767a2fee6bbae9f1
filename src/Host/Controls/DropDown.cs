using SkiaSharp;

namespace Storvane.Host;

/// <summary>Shows one of several options and opens the list of them over everything else.</summary>
public sealed class DropDown : Button
{
    private const int MostInView = 6;
    private static readonly ButtonLook Closed = new(Theme.Field, Theme.Paper);
    private static readonly ButtonLook Option = new(new Surface(Theme.Mist.WithAlpha(0), 2 * Theme.Step), Theme.Paper);

    private readonly Label _shown = new("", Theme.Body) { Wraps = false, MinSize = Theme.SmallText, Grow = 1, Vertical = Align.Center };

    public DropDown(IReadOnlyList<string> options) : base(Closed)
    {
        Options = options;
        Height = Theme.Touch;
        Padding = new Edges(2.5f * Theme.Step, 0);
        var row = new Row();
        row.Add(_shown, new Icon(Icons.Down, Theme.Mist, 4 * Theme.Step));
        Add(row);
        Clicked = Open;
    }

    /// <summary>Called when the selection changes, whether the reader or the program changes it.</summary>
    public Action<int>? Changed { get; set; }

    public IReadOnlyList<string> Options { get; set; }

    /// <summary>The number of the option shown; -1 for none.</summary>
    public int Selected
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Changed?.Invoke(value);
        }
    } = -1;

    protected override void Tick(Input input, float seconds)
    {
        _shown.Text = Selected >= 0 && Selected < Options.Count ? Options[Selected] : "";
        base.Tick(input, seconds);
    }

    private void Open()
    {
        if (Screen is not { } screen)
            return;
        var popup = new Popup { FadeTime = Theme.Quick };
        var list = new ScrollList<Button>(Theme.Touch, () => new Button("", Option), Fill);
        list.Load(Options.Count);
        list.Position = (Selected - MostInView / 2) * Theme.Touch;
        var height = Math.Min(Options.Count, MostInView) * Theme.Touch + 2 * Theme.Step;
        var below = Box.Bottom + Theme.Step;
        var panel = new Overlay
        {
            Background = Theme.Panel with { Fill = Theme.Deep },
            Padding = new Edges(Theme.Step),
            Horizontal = Align.Start,
            Vertical = Align.Start,
            Width = Box.Width,
            Height = height,
            Margin = new Edges(Box.Left, below + height <= screen.Box.Bottom ? below : Math.Max(0, Box.Top - Theme.Step - height), 0, 0),
            TakesHits = true,
        };
        panel.Add(list);
        popup.Add(panel);
        screen.Add(popup);

        void Fill(Button row, int index)
        {
            row.Caption!.Text = Options[index];
            (row.Caption.Horizontal, row.Caption.MinSize) = (Align.Stretch, Theme.SmallText);
            row.Caption.Style = Theme.Body with { Color = index == Selected ? Theme.Amber : Theme.Paper };
            row.Padding = new Edges(1.5f * Theme.Step, 0);
            row.Clicked = () =>
            {
                popup.Leave();
                Selected = index;
            };
        }
    }

    /// <summary>Lies over the whole screen, so that a tap beside the list closes it and does nothing else.</summary>
    private sealed class Popup : Overlay
    {
        public Popup() => TakesHits = true;

        protected internal override bool GoBack()
        {
            Leave();
            return true;
        }

        protected internal override void Release(bool tapped) => Leave();
    }
}
