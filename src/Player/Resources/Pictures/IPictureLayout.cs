using Storvane.Host;

namespace Storvane.Player;

/// <summary>How raw pixels lie in a file.</summary>
internal interface IPictureLayout
{
    /// <summary>Bytes of a whole picture.</summary>
    long Length(int width, int height);

    /// <summary>Takes the first row for the lowest.</summary>
    Texture ToTexture(ReadOnlySpan<byte> data, int width, int height);
}
