using Storvane.Host;

namespace Storvane.Player;

/// <summary>A picture from the program's own resources, kept in memory only while it is shown. Black when it is missing.</summary>
public sealed class DynamicImage(BuiltInResources resources, string path) : Image
{
    protected override void OnShown(bool shown)
    {
        Texture?.Dispose();
        Texture = shown ? Load() ?? Texture.Black : null;
    }

    private Texture? Load() => resources.Bytes(path) is { } file ? Texture.Decode(file, path) : null;
}
