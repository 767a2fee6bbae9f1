using SkiaSharp;

namespace Storvane.Host;

/// <summary>The colours and shape of a button.</summary>
public sealed record ButtonLook(Surface Surface, SKColor Ink)
{
    /// <summary>For what most readers want to do next.</summary>
    public static readonly ButtonLook Main = new(new Surface(Theme.Amber, Theme.Touch), Theme.Ink);

    public static readonly ButtonLook Plain = new(new Surface(Theme.Slate, Theme.Touch), Theme.Paper);

    /// <summary>Shows only its icon or text until it is touched.</summary>
    public static readonly ButtonLook Quiet = new(new Surface(Theme.Mist.WithAlpha(0), Theme.Touch), Theme.Paper);

    /// <summary>For buttons on the scene itself, easy to see on any picture.</summary>
    public static readonly ButtonLook Glass = new(Theme.Panel with { Radius = Theme.Touch }, Theme.Paper);

    public static readonly ButtonLook Sheet = new(new Surface(Theme.Paper, Theme.Radius) { HasShadow = true }, Theme.Ink);
}
