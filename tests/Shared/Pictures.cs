using SkiaSharp;
using Storvane.Host;

namespace Storvane.Tests;

/// <summary>Writes what a test drew to artifacts/pictures, for people to look at.</summary>
internal static class Pictures
{
    private static readonly string Folder = Path.Combine(Root(), "artifacts", "pictures");

    public static void Save(string name, Texture picture) => Save(name, picture.Image);

    public static void Save(string name, SKImage picture)
    {
        var path = Path.Combine(Folder, name + ".png");
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using var data = picture.Encode(SKEncodedImageFormat.Png, 100);
        using var file = File.Create(path);
        data.SaveTo(file);
    }

    private static string Root()
    {
        var folder = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(folder, "Storvane.slnx")))
            folder = Path.GetDirectoryName(folder) ?? throw new DirectoryNotFoundException("The tests run outside the repository.");
        return folder;
    }
}
