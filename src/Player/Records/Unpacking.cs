using System.IO.Hashing;

namespace Storvane.Player;

/// <summary>Unpacks data whose announced length can't be trusted.</summary>
internal static class Unpacking
{
    /// <summary>Deflate can't pack more than this many bytes into one.</summary>
    private const int MostPerByte = 1032;

    /// <summary>Large files get a lower limit, which real ones never reach but those made to fill the memory do.</summary>
    private const int LargeContent = 32 << 20, MostPerByteOfLarge = 50;

    /// <summary>Reads the content, or throws when its length or checksum isn't the announced one.</summary>
    public static byte[] ReadExactly(Stream unpacked, long packedLength, long length, uint checksum)
    {
        if (length < 0 || length > packedLength * (length > LargeContent ? MostPerByteOfLarge : MostPerByte))
            throw new InvalidDataException($"{packedLength} bytes can't hold {length}.");

        var content = new byte[length];
        unpacked.ReadExactly(content);
        if (unpacked.ReadByte() >= 0 || Crc32.HashToUInt32(content) != checksum)
            throw new InvalidDataException("The checksum doesn't fit.");
        return content;
    }
}
