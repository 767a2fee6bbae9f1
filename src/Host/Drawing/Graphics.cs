using SkiaSharp;

namespace Storvane.Host;

/// <summary>The graphics card as far as drawing needs to know of it.</summary>
public static class Graphics
{
    /// <summary>The open window's drawing context; without one everything is drawn on plain bitmaps.</summary>
    public static GRContext? Context { get; internal set; }

    /// <summary>The largest side that a texture may have.</summary>
    public static int MaxTextureSize { get; internal set; } = 8192;
}
