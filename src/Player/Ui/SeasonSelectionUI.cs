using Storvane.Host;

namespace Storvane.Player;

/// <summary>The seasons of a story as tiles; the one being played is marked.</summary>
public sealed class SeasonSelectionUI : Overlay
{
    private readonly Grid _tiles = new(narrowest: 60 * Theme.Step) { Padding = new Edges(Theme.Step, Theme.Gap), Gap = 3 * Theme.Step };
    private readonly ScrollView _scroll;
    private readonly Button _back = Button.WithIcon(Icons.Back, ButtonLook.Quiet);
    private readonly Button _close = Button.WithIcon(Icons.Close, ButtonLook.Quiet);
    private string? _selectedId;

    public SeasonSelectionUI()
    {
        Background = new Surface(Theme.Night);
        FillsWindow = true;
        TakesHits = true;
        Visible = false;
        FadeTime = Theme.Gentle;
        Padding = new Edges(Theme.Padding);

        var title = new Label(MessageKeys.Seasons, Theme.Title) { Wraps = false, MinSize = Theme.SmallText, Grow = 1, Vertical = Align.Center };
        LocalizedText.LocalizeLabel(title);
        _back.Visible = _close.Visible = false;
        var head = new Row { MinHeight = Theme.Touch };
        head.Add(_back, title, _close);
        _scroll = new ScrollView(_tiles) { Grow = 1 };
        var page = new Column();
        page.Add(head, _scroll);
        Add(page);
    }

    public Action? BackClicked
    {
        set => _back.Clicked = value;
    }

    public Action? CloseClicked
    {
        set => _close.Clicked = value;
    }

    /// <summary>Whether the menu may close the screen.</summary>
    public bool IsClosable => _close.Visible;

    public void SetBackButtonVisible(bool visible) => _back.Visible = visible;

    public void SetCloseButtonVisible(bool visible) => _close.Visible = visible;

    /// <summary>Builds the tiles anew; the selected season stays selected.</summary>
    public void SetSeasons(IReadOnlyList<SeasonEntry>? seasons)
    {
        _tiles.Clear();
        foreach (var season in seasons ?? [])
            _tiles.Add(new SeasonItemUI(season));
        SelectSeason(_selectedId);
        ScrollTo();
    }

    public void SelectSeason(string? id)
    {
        _selectedId = id;
        foreach (var tile in _tiles.Children.OfType<SeasonItemUI>())
            tile.Selected = tile.Id == id;
    }

    /// <summary>Shows the first tiles.</summary>
    public void ScrollTo() => _scroll.Position = 0;

    protected override void OnShown(bool shown) => ScrollTo();
}
