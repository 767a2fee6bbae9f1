using Storvane.Host;

namespace Storvane.Player;

/// <summary>How raw pixels lie in a file.</summary>
internal interface IPictureLayout
{
    /// <summary>Bytes of a whole picture.</summary>
    long Length(int width, int height);

    /// <summary>The first row of the data becomes the lowest of the texture.</summary>
    Texture ToTexture(ReadOnlySpan<byte> data, int width, int height);
}
