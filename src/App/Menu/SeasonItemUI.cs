/*
 * Builds a season's tile from its picture, an optional title plate and a frame that is hidden at
 * first. The frame's visibility is also the tile's selected state: the setter changes it, and the
 * tap handler reads it before running the season's action.
 */
using SkiaSharp;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>The tile of a season, with its picture and title. The selected one has a frame and ignores taps.</summary>
public sealed class SeasonItemUI : Button
{
    private const float PictureHeight = 40 * Theme.Step;
    private static readonly ButtonLook Tile = new(new Surface(SKColors.Black, Theme.Radius) { HasShadow = true }, Theme.Paper);
    private static readonly Surface TitlePlate = Theme.Panel with { Radius = 2 * Theme.Step };
    private static readonly Surface Frame = new(SKColors.Transparent, Theme.Radius) { Edge = Theme.Amber, EdgeWidth = 6 };

    private readonly Overlay _frame = new() { Background = Frame, Visible = false };

    public SeasonItemUI(SeasonEntry season) : base(Tile)
    {
        Id = season.Id;
        Height = PictureHeight;
        // Selected is read at the time of the tap, so marking a tile later silences it without a
        // new handler.
        Clicked = () =>
        {
            if (!Selected)
                season.OnSelect?.Invoke();
        };
        Add(new Image { Texture = season.Image, Fit = ImageFit.Cover, Radius = Theme.Radius });
        // Without a title the plate is left out, as its padding would still show as an empty box.
        if (!string.IsNullOrEmpty(season.Title))
            Add(Title(StoryText.NoBreakSpaces(season.Title)));
        Add(_frame);
    }

    public string? Id { get; }

    public bool Selected
    {
        // There is no separate flag, so what the reader sees and what a tap does can't disagree.
        get => _frame.Visible;
        set => _frame.Visible = value;
    }

    private static Overlay Title(string title)
    {
        var plate = new Overlay
        {
            Background = TitlePlate,
            Padding = new Edges(2 * Theme.Step, Theme.Step),
            Margin = new Edges(2 * Theme.Step),
            Horizontal = Align.Start,
            Vertical = Align.End,
        };
        plate.Add(new Label(title, Theme.Body with { Bold = true }) { Wraps = false, MinSize = 18 });
        return plate;
    }
}
