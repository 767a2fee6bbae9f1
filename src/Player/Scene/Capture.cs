using Storvane.Host;

namespace Storvane.Player;

/// <summary>Pictures taken of the scene for a moment. Whoever takes one disposes of it.</summary>
public static class Capture
{
    private const int LargestSide = 2048, LargestSideOnSmallMachines = 1024;
    private const long SmallMemory = 1899L << 20;

    /// <summary>A picture to draw into, of this size or, where that is too large, of its shape.</summary>
    public static RenderTarget NewTarget(int width, int height)
    {
        var memory = GC.GetGCMemoryInfo().TotalAvailableMemoryBytes;
        var limit = Math.Min(Graphics.MaxTextureSize, memory <= SmallMemory ? LargestSideOnSmallMachines : LargestSide);
        (width, height) = Fit(width, height, limit);
        return new RenderTarget(width, height, "capture");
    }

    internal static (int Width, int Height) Fit(int width, int height, int limit)
    {
        var longest = Math.Max(width, height);
        return longest <= limit
            ? (Math.Max(1, width), Math.Max(1, height))
            : (Math.Max(1, (int)((long)limit * width / longest)), Math.Max(1, (int)((long)limit * height / longest)));
    }
}
