using SkiaSharp;

namespace Storvane.Host;

/// <summary>What drawing needs to know of the graphics card.</summary>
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
