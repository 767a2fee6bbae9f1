using SkiaSharp;

namespace Storvane.Host;

/// <summary>The colours and shape of a button.</summary>
public sealed record ButtonLook(Surface Surface, SKColor Ink)
{
    /// <summary>The one thing most readers want next.</summary>
    public static readonly ButtonLook Main = new(new Surface(Theme.Amber, Theme.Touch), Theme.Ink);

    public static readonly ButtonLook Plain = new(new Surface(Theme.Slate, Theme.Touch), Theme.Paper);

    /// <summary>Nothing but its sign until it is touched.</summary>
    public static readonly ButtonLook Quiet = new(new Surface(Theme.Mist.WithAlpha(0), Theme.Touch), Theme.Paper);

    /// <summary>Lies on the scene itself and is seen on any.</summary>
    public static readonly ButtonLook Glass = new(Theme.Panel with { Radius = Theme.Touch }, Theme.Paper);

    public static readonly ButtonLook Sheet = new(new Surface(Theme.Paper, Theme.Radius) { HasShadow = true }, Theme.Ink);
}
