using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Copies pictures from the device's texture to one that can be shown. All on the render thread, but for <see cref="Wrap"/>.
/// </summary>
public interface IFrameCopier : IDisposable
{
    /// <summary>Makes the texture to show and returns its number, 1 or more when it worked.</summary>
    int Initialize(int width, int height, int source);

    void Copy();

    /// <summary>The texture of that number, without a copy.</summary>
    Texture Wrap(int texture, int width, int height);
}
