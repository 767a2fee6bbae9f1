using System.Buffers.Binary;

namespace Storvane.Host;

/// <summary>
/// Checks Ogg files before they are decoded: damaged pages, or block sizes that Vorbis doesn't allow, can keep the decoding library
/// busy for ever.
/// </summary>
internal static class VorbisFile
{
    /// <summary>The fixed part of a page's header, and where the page's checksum lies in it.</summary>
    private const int HeaderSize = 27, ChecksumAt = 22;

    /// <summary>A byte of the Vorbis header. Each half of it is the exponent of a block size, which is a power of two.</summary>
    private const int BlockSizesAt = 28;

    private static readonly uint[] Checksums = [.. Enumerable.Range(0, 256).Select(ChecksumOf)];

    /// <summary>Accepts a last page that is cut off, and other data after the pages.</summary>
    /// <exception cref="InvalidDataException">The file is damaged.</exception>
    public static void Check(ReadOnlySpan<byte> file)
    {
        var sound = file[Math.Max(file.IndexOf("\u0001vorbis"u8), 0)..];
        if (sound.Length <= BlockSizesAt || (sound[BlockSizesAt] & 15) is < 6 or > 13 || sound[BlockSizesAt] >> 4 is < 6 or > 13)
            throw new InvalidDataException("its block sizes are missing or wrong");
        for (int length; (length = WholePage(file)) > 0;)
            file = file[length..];
        if (file.Length > 0 && file[1..].IndexOf("OggS"u8) >= 0)
            throw new InvalidDataException("a page is damaged");
    }

    /// <summary>The length of the page with which the data begins; 0 when there is none, or it is cut off or damaged.</summary>
    private static int WholePage(ReadOnlySpan<byte> data)
    {
        if (!data.StartsWith("OggS"u8) || data.Length < HeaderSize || data.Length < HeaderSize + data[HeaderSize - 1])
            return 0;
        var length = HeaderSize + data[HeaderSize - 1];
        foreach (var part in data[HeaderSize..length])
            length += part;
        if (length > data.Length)
            return 0;

        uint checksum = 0;
        for (var i = 0; i < length; i++)
        {
            // The checksum was computed with its own bytes as 0.
            var next = i is >= ChecksumAt and < ChecksumAt + sizeof(uint) ? 0u : data[i];
            checksum = checksum << 8 ^ Checksums[checksum >> 24 ^ next];
        }
        return checksum == BinaryPrimitives.ReadUInt32LittleEndian(data[ChecksumAt..]) ? length : 0;
    }

    private static uint ChecksumOf(int number)
    {
        var checksum = (uint)number << 24;
        for (var bit = 0; bit < 8; bit++)
            checksum = checksum << 1 ^ ((checksum & 0x80000000) != 0 ? 0x04C11DB7u : 0);
        return checksum;
    }
}
