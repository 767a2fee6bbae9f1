/*
 * Turns the first picture in the file into a texture. Read checks the byte order, steps over the
 * header and the extra data behind it, cuts out the pixels by their stored length and lets the
 * format number choose the decoder. Another byte order or an unlisted format gives null.
 */
using System.Buffers.Binary;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>KTX, version 1: pictures as graphics cards keep them. Only the largest of their sizes is used.</summary>
internal static class KtxPicture
{
    private const int HeaderSize = 64;

    public static ReadOnlySpan<byte> Identifier => [0xAB, 0x4B, 0x54, 0x58, 0x20, 0x31, 0x31, 0xBB, 0x0D, 0x0A, 0x1A, 0x0A];

    public static Texture? Read(ReadOnlySpan<byte> file)
    {
        // These bytes give this number only in a little-endian file, which is how Number reads the
        // rest of the header.
        if (Number(file, 12) != 0x04030201)
            return null;

        var (width, height) = (Number(file, 36), Number(file, 40));
        // The extra data has its length in the header. A negative one counts as 0, so that the
        // levels can't begin inside the header.
        var levels = file[(HeaderSize + Math.Max(Number(file, 60), 0))..];
        // The length stands in the 4 bytes before the pixels; Slice throws if it is negative or
        // runs past the end.
        var pixels = levels.Slice(4, Number(levels, 0));
        // Rows may be padded, so their length is taken from the size of the whole picture.
        var stride = height > 0 ? pixels.Length / height : 0;
        // For 24 bytes in 2 rows the stride is 12, even where the pixels of a row fill only 9. A
        // height of 0 gets stride 0, as dividing would throw.
        return Number(file, 28) switch
        {
            0x1907 => PixelLayout.Rgb.ToTexture(pixels, width, height, topFirst: false, stride),
            0x1908 => PixelLayout.Rgba.ToTexture(pixels, width, height),
            0x8056 => PixelLayout.Rgba4444.ToTexture(pixels, width, height, topFirst: false, stride),
            0x8D62 => PixelLayout.Rgb565.ToTexture(pixels, width, height, topFirst: false, stride),
            0x83F1 => S3tcBlock.Dxt1.ToTexture(pixels, width, height),
            0x83F3 => S3tcBlock.Dxt5.ToTexture(pixels, width, height),
            0x8C00 => PvrtcPicture.Read(pixels, width, height, bits: 4, hasAlpha: false),
            0x8C01 => PvrtcPicture.Read(pixels, width, height, bits: 2, hasAlpha: false),
            0x8C02 => PvrtcPicture.Read(pixels, width, height, bits: 4, hasAlpha: true),
            0x8C03 => PvrtcPicture.Read(pixels, width, height, bits: 2, hasAlpha: true),
            0x8D64 or 0x9274 => EtcBlock.Rgb.ToTexture(pixels, width, height),
            0x9276 => EtcBlock.RgbOrClear.ToTexture(pixels, width, height),
            0x9278 => EtcBlock.Rgba.ToTexture(pixels, width, height),
            _ => null,
        };
    }

    private static int Number(ReadOnlySpan<byte> file, int at) => BinaryPrimitives.ReadInt32LittleEndian(file[at..]);
}
