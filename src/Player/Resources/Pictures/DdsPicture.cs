/*
 * Makes a texture from one of the sizes stored in the file. Layout tells from the header how the
 * pixels are packed, Read steps over the larger sizes that the caller doesn't want, and the layout
 * then converts what follows. A header or a packing that isn't known gives null.
 */
using System.Buffers.Binary;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>DDS: pictures as graphics cards keep them, in one size or several, the largest first.</summary>
internal static class DdsPicture
{
    private const int HeaderSize = 128;
    private const uint HasSizes = 0x20000;
    private const uint HasAlpha = 0x1, AlphaOnly = 0x2, HasCode = 0x4, HasColors = 0x40, Luminance = 0x20000;

    /// <param name="skipMipLevels">How many of the largest sizes to skip; the smallest is never skipped.</param>
    public static Texture? Read(ReadOnlySpan<byte> file, int skipMipLevels)
    {
        if (file.Length < HeaderSize || Number(file, 4) != HeaderSize - 4 || Layout(file) is not { } layout)
            return null;

        var (width, height) = ((int)Number(file, 16), (int)Number(file, 12));
        var pixels = file[HeaderSize..];
        var sizes = (Number(file, 8) & HasSizes) != 0 ? Number(file, 28) : 1;
        // Counting from 1 spares the last size: with 3 sizes and 5 to skip, the loop runs twice
        // and the third is used.
        for (var size = 1; size < sizes && size <= skipMipLevels; size++)
        {
            // The sizes lie one behind the other. If the file is cut short, Min leaves an empty
            // span instead of a failing slice.
            pixels = pixels[(int)Math.Min(layout.Length(width, height), pixels.Length)..];
            (width, height) = (Math.Max(width / 2, 1), Math.Max(height / 2, 1));
        }
        return layout.ToTexture(pixels, width, height);
    }

    private static IPictureLayout? Layout(ReadOnlySpan<byte> file)
    {
        var flags = Number(file, 80);
        if ((flags & HasCode) != 0)
        {
            var code = file.Slice(84, 4);
            return code.SequenceEqual("DXT1"u8) ? S3tcBlock.Dxt1 : code.SequenceEqual("DXT5"u8) ? S3tcBlock.Dxt5 : PixelLayout.Argb;
        }
        if ((flags & HasColors) == 0)
            return (flags & (AlphaOnly | Luminance)) is AlphaOnly or Luminance ? PixelLayout.AlphaOnly : null;

        // Only pixels of 2 to 4 bytes are taken, so 24 bits pass as 3. Without its flag the alpha
        // mask is 0, whatever the header holds there.
        var bytes = (int)Number(file, 88) / 8;
        var alpha = (flags & HasAlpha) != 0 ? Number(file, 104) : 0;
        return bytes is < 2 or > 4 ? null : new PixelLayout(bytes, Number(file, 92), Number(file, 96), Number(file, 100), alpha);
    }

    private static uint Number(ReadOnlySpan<byte> file, int at) => BinaryPrimitives.ReadUInt32LittleEndian(file[at..]);
}
