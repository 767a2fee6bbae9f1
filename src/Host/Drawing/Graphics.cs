using SkiaSharp;

namespace Storvane.Host;

/// <summary>The graphics card as far as drawing needs to know of it.</summary>
public static class Graphics
{
    [ThreadStatic]
    private static GRContext? _context;

    /// <summary>The drawing context of the window that this thread opened; without one everything is drawn on plain bitmaps.</summary>
    public static GRContext? Context
    {
        get => _context;
        internal set => _context = value;
    }

    /// <summary>The largest side that a texture may have.</summary>
    public static int MaxTextureSize { get; internal set; } = 8192;
}
