using SkiaSharp;

namespace Storvane.Host;

/// <summary>Where a control lies in the room that it is given.</summary>
public enum Align
{
    Stretch,
    Start,
    Center,
    End,
}

/// <summary>Distances from four edges.</summary>
public readonly record struct Edges(float Left, float Top, float Right, float Bottom)
{
    public Edges(float all) : this(all, all, all, all) { }

    public Edges(float sides, float ends) : this(sides, ends, sides, ends) { }

    public float Across => Left + Right;
    public float Down => Top + Bottom;

    public SKSize Shrink(SKSize room) => new(Math.Max(0, room.Width - Across), Math.Max(0, room.Height - Down));

    public SKRect Shrink(SKRect room)
    {
        var (left, top) = (room.Left + Left, room.Top + Top);
        return new SKRect(left, top, Math.Max(left, room.Right - Right), Math.Max(top, room.Bottom - Bottom));
    }
}
