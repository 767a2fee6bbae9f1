using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>The seasons of a story as tiles; the one being played is marked.</summary>
public sealed class SeasonSelectionUI : MenuSheet
{
    private readonly Column _tiles = new() { Padding = new Edges(1.5f * Theme.Step, Theme.Step), Gap = 3 * Theme.Step };
    private readonly ScrollView _scroll;
    private string? _selectedId;

    public SeasonSelectionUI() : base(MessageKeys.Seasons) => Add(_scroll = new ScrollView(_tiles) { Grow = 1 });

    public override string Code => "ss";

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
