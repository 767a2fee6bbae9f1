/*
 * Shows a shop item as a row with a heap of currency icons, the amount and a price plate. The
 * public constructor makes the usual tile and Large the featured one; both go through the private
 * constructor, which takes the heap's size from the place and its colour from the look. Each tick
 * then fits the heap to the tile's present width.
 */
using System.Globalization;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.App;

/// <summary>One thing in the shop: what it gives and what it costs.</summary>
internal sealed class ShopItemUI : Button
{
    private const int LargestHeap = 3;
    private const float HeapWidth = 9 * Theme.Step;
    private const float NarrowWidth = 44 * Theme.Step;
    private static readonly ButtonLook Usual = new(new Surface(Theme.Slate.WithAlpha(0x70), 2 * Theme.Step), Theme.Paper);
    private static readonly ButtonLook Featured = new(new Surface(Theme.Cream, 2 * Theme.Step), Theme.Ink);

    private static readonly Dictionary<Currency, string> Pictures =
        new() { [Currency.Ruby] = Icons.Ruby, [Currency.Ticket] = Icons.Ticket, [Currency.Point] = Icons.Point };

    /// <summary>
    /// Kept as a field because Tick changes its width and icons after construction.
    /// </summary>
    private readonly Row _heap;

    /// <param name="place">Its place among those that give the same currency: each shows one more icon than the one before.</param>
    public ShopItemUI(ShopItem item, int place) : this(item, place, Usual) => Height = 11 * Theme.Step;

    private ShopItemUI(ShopItem item, int place, ButtonLook look) : base(look, item.OnClick)
    {
        Padding = new Edges(2 * Theme.Step, 0);
        var amount = new Label(item.Amount.ToString(CultureInfo.InvariantCulture), Theme.Body with { Color = look.Ink, Bold = true })
        {
            Wraps = false,
            MinSize = 18,
            Grow = 1,
            Vertical = Align.Center,
        };
        var row = new Row { Gap = Theme.Step };
        // Places count from 0: place 0 gives one icon, place 1 two, and place 2 or higher three.
        // Large passes 3, which is capped to a full heap.
        _heap = Heap(item.Gives, Math.Min(place + 1, LargestHeap), look == Usual ? Theme.Amber : Theme.Ember);
        row.Add(_heap, amount, Price(item.Price));
        Add(row);
    }

    /// <summary>Larger and lighter, for the featured item above the others.</summary>
    public static ShopItemUI Large(ShopItem item) => new(item, LargestHeap, Featured) { Height = 15 * Theme.Step };

    /// <summary>
    /// A width of 0 doesn't count as narrow, so the full heap stands until the tile has a size. The
    /// check runs on each tick, so the icons come back when the tile widens.
    /// </summary>
    protected override void Tick(Input input, float seconds)
    {
        // On narrow screens, hide the extra icons.
        var isNarrow = Box.Width is > 0 and < NarrowWidth;
        // The fixed width lets the amounts start at the same place whether a heap has one icon or
        // three; null gives that room up.
        _heap.Width = isNarrow ? null : HeapWidth;
        foreach (var icon in _heap.Children.Skip(1))
            icon.Visible = !isNarrow;
        base.Tick(input, seconds);
    }

    private static Row Heap(Currency currency, int size, SKColor color)
    {
        // The negative gap makes neighbouring icons overlap.
        var heap = new Row { Gap = -3 * Theme.Step, Width = HeapWidth, Pack = Align.Center, Vertical = Align.Center };
        // A currency without a picture gives an empty heap that still has its width, rather than
        // an exception.
        if (Pictures.TryGetValue(currency, out var icon))
            for (var i = 0; i < size; i++)
                heap.Add(new Icon(icon, color));
        return heap;
    }

    private static Overlay Price(string price)
    {
        var plate = new Overlay
        {
            Background = new Surface(Theme.Ink, Theme.Touch),
            Padding = new Edges(2 * Theme.Step, Theme.Step),
            MinWidth = 14 * Theme.Step,
            MaxWidth = 20 * Theme.Step,
            Vertical = Align.Center,
        };
        plate.Add(new Label(price, Theme.Small with { Color = Theme.Paper, Bold = true })
        {
            Wraps = false,
            MinSize = 18,
            Horizontal = Align.Center,
        });
        return plate;
    }
}
