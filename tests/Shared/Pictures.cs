using SkiaSharp;
using Storvane.Host;

namespace Storvane.Tests;

/// <summary>Writes what a test drew to artifacts/pictures, for people to look at.</summary>
internal static class Pictures
{
    /// <summary>With better compression, large sheets would take longer to save than to draw.</summary>
    private static readonly SKPngEncoderOptions Quick = new(SKPngEncoderFilterFlags.Sub, 1);

    private static readonly string Folder = Path.Combine(Root(), "artifacts", "pictures");

    public static void Save(string name, Texture picture) => Save(name, picture.Image);

    public static void Save(string name, SKImage picture)
    {
        var path = Path.Combine(Folder, name + ".png");
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using var pixels = SKBitmap.FromImage(picture);
        using var file = File.Create(path);
        using var seen = pixels.PeekPixels();
        seen.Encode(file, Quick);
    }

    private static string Root()
    {
        var folder = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(folder, "Storvane.slnx")))
            folder = Path.GetDirectoryName(folder) ?? throw new DirectoryNotFoundException("The tests run outside the repository.");
        return folder;
    }
}
