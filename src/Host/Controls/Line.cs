using SkiaSharp;

namespace Storvane.Host;

/// <summary>Puts its children side by side.</summary>
public class Row : Line
{
    public Row() : base(across: true) { }
}

/// <summary>Puts its children below one another.</summary>
public class Column : Line
{
    public Column() : base(across: false) { }
}

/// <summary>The base of rows and columns: puts children in a line and gives the room left over to those that grow.</summary>
public abstract class Line : Container
{
    private readonly bool _across;

    private protected Line(bool across) => _across = across;

    public float Gap { get; set; } = Theme.Gap;

    /// <summary>Where the children stand along the line when none of them grows.</summary>
    public Align Pack { get; set; } = Align.Start;

    protected override SKSize MeasureChildren(SKSize room)
    {
        var (gaps, grow) = Count();
        var (along, widest) = (gaps, 0f);
        foreach (var child in Items)
            if (child.TakesRoom && child.Grow == 0)
                MeasureChild(child, LengthOf(room) - along);
        var left = LengthOf(room) - along;
        foreach (var child in Items)
            if (child.TakesRoom && child.Grow > 0)
                MeasureChild(child, left * child.Grow / grow);
        return _across ? new SKSize(along, widest) : new SKSize(widest, along);

        void MeasureChild(Control child, float length)
        {
            length = Math.Max(0, length);
            var size = child.Measure(_across ? new SKSize(length, room.Height) : new SKSize(room.Width, length));
            along += LengthOf(size);
            widest = Math.Max(widest, _across ? size.Height : size.Width);
        }
    }

    protected override void PlaceChildren(SKRect room)
    {
        var (used, grow) = Count();
        foreach (var child in Items)
            if (child.TakesRoom && child.Grow == 0)
                used += LengthOf(child.Desired);
        var left = Math.Max(0, LengthOf(room.Size) - used);
        var start = _across ? room.Left : room.Top;
        if (grow == 0)
            start += Pack switch { Align.End => left, Align.Center => left / 2, _ => 0 };
        foreach (var child in Items)
        {
            if (!child.TakesRoom)
                continue;
            var length = child.Grow > 0 ? left * child.Grow / grow : LengthOf(child.Desired);
            child.Place(_across
                ? new SKRect(start, room.Top, start + length, room.Bottom)
                : new SKRect(room.Left, start, room.Right, start + length));
            start += length + Gap;
        }
    }

    private (float Gaps, float Grow) Count()
    {
        var (count, grow) = (0, 0f);
        foreach (var child in Items)
        {
            if (!child.TakesRoom)
                continue;
            count++;
            grow += child.Grow;
        }
        return (Gap * Math.Max(0, count - 1), grow);
    }

    private float LengthOf(SKSize size) => _across ? size.Width : size.Height;
}
