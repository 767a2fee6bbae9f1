using Storvane.Host;

namespace Storvane.Player;

/// <summary>Makes the targets for temporary pictures of the scene. The caller disposes of them.</summary>
public static class Capture
{
    private const int LargestSide = 2048, LargestSideOnSmallMachines = 1024;
    private const long SmallMemory = 1899L << 20;

    /// <summary>A target of this size, or a smaller one of the same shape if that is too large.</summary>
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
