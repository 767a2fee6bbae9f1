using SkiaSharp;

namespace Storvane.Host;

/// <summary>Puts its children in as many equal columns as fit, row after row.</summary>
public sealed class Grid : Container
{
    /// <summary>The width that a column has at least.</summary>
    public float Narrowest { get; set; }

    public float Gap { get; set; } = Theme.Gap;

    protected override SKSize MeasureChildren(SKSize room) => new(room.Width, Arrange(SKRect.Create(room.Width, 0), place: false));

    protected override void PlaceChildren(SKRect room) => Arrange(room, place: true);

    private float Arrange(SKRect room, bool place)
    {
        var columns = Math.Max(1, (int)((room.Width + Gap) / (Narrowest + Gap)));
        var width = (room.Width - Gap * (columns - 1)) / columns;
        var (column, top, height) = (0, room.Top, 0f);
        foreach (var child in Items)
        {
            if (!child.TakesRoom)
                continue;
            if (column == columns)
                (column, top, height) = (0, top + height + Gap, 0);
            var wanted = child.Measure(new SKSize(width, float.PositiveInfinity)).Height;
            if (place)
                child.Place(SKRect.Create(room.Left + column * (width + Gap), top, width, wanted));
            height = Math.Max(height, wanted);
            column++;
        }
        return top + height - room.Top;
    }
}
