/*
 * Measures its content with no limit on height, takes no more height than the room has, and shifts
 * the content up by Position when placing it.
 */
using SkiaSharp;

namespace Storvane.Host;

/// <summary>Scrolls one control that may be longer than the room.</summary>
public sealed class ScrollView : Scroller
{
    public ScrollView(Control content) => Add(content);

    protected override SKSize MeasureChildren(SKSize room)
    {
        var size = Children[0].Measure(new SKSize(room.Width, float.PositiveInfinity));
        return new SKSize(size.Width, Math.Min(size.Height, room.Height));
    }

    protected override void PlaceChildren(SKRect room)
    {
        var length = Children[0].Desired.Height;
        // Settle comes before Place, which needs the clamped Position.
        Settle(length, room.Height);
        Children[0].Place(SKRect.Create(room.Left, room.Top - Position, room.Width, length));
    }
}
