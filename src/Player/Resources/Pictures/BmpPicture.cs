using System.Buffers.Binary;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>BMP. The drawing library reads all of them but drops their transparency, so those that may have any are read here.</summary>
internal static class BmpPicture
{
    private const int Plain = 0, Masks = 3, MasksWithAlpha = 6;

    public static Texture? Read(ReadOnlySpan<byte> file)
    {
        var headerSize = Number(file, 14);
        var bits = BinaryPrimitives.ReadUInt16LittleEndian(file[28..]);
        if (headerSize >= 40 && bits <= 8)
            return ReadIndexed(file, 14 + headerSize, 4 << bits);

        var size = bits / 8;
        var compression = Number(file, 30);
        if (headerSize < 40 || size is not (2 or 4) || compression is not (Plain or Masks or MasksWithAlpha))
            return Texture.Decode(file);

        var (red, green, blue) = compression != Plain ? (Mask(file, 54), Mask(file, 58), Mask(file, 62))
            : size == 2 ? (0x7C00u, 0x03E0u, 0x001Fu)
            : (0xFF0000u, 0xFF00u, 0xFFu);
        var alpha = compression == MasksWithAlpha || compression == Masks && headerSize >= 56 ? Mask(file, 66) : 0;
        if (alpha == 0)
            alpha = ~(red | green | blue) & (size == 2 ? 0xFFFF : 0xFFFFFFFF);

        var (width, height) = (Number(file, 18), Number(file, 22));
        var pixels = file[Number(file, 10)..];
        var layout = new PixelLayout(size, red, green, blue, alpha);
        if (!HasAlpha(pixels, layout))
            layout = layout with { Alpha = 0 };
        var stride = (width * size + 3) / 4 * 4;
        return layout.ToTexture(pixels, width, Math.Abs(height), topFirst: height < 0, stride);
    }

    /// <summary>A picture with a palette.</summary>
    private static Texture? ReadIndexed(ReadOnlySpan<byte> file, int start, int longestPalette)
    {
        var palette = file[start..Math.Clamp(Number(file, 10), start, start + longestPalette)];
        var hasAlpha = false;
        // Unpacking the pixels is left to the drawing library: with the index of each palette entry as its colour, it returns indices.
        var numbered = file.ToArray();
        for (var i = 0; i < palette.Length / 4; i++)
        {
            hasAlpha |= palette[i * 4 + 3] != 0;
            numbered.AsSpan(start + i * 4, 3).Fill((byte)i);
        }
        if (!hasAlpha)
            return Texture.Decode(file);

        using var numbers = Texture.Decode(numbered, premultiplied: false);
        if (numbers is null)
            return null;
        var pixels = numbers.ReadPixels();
        for (var i = 0; i < pixels.Length; i += 4)
        {
            var entry = palette.Slice(pixels[i] * 4, 4);
            (pixels[i], pixels[i + 1], pixels[i + 2], pixels[i + 3]) = (entry[2], entry[1], entry[0], entry[3]);
        }
        return Texture.FromPixels(numbers.Width, numbers.Height, pixels);
    }

    /// <summary>Most programs leave the alpha bits at 0 everywhere. That means an opaque picture, not an invisible one.</summary>
    private static bool HasAlpha(ReadOnlySpan<byte> pixels, PixelLayout layout)
    {
        for (; pixels.Length >= layout.Size; pixels = pixels[layout.Size..])
            if (((layout.Size == 2 ? BinaryPrimitives.ReadUInt16LittleEndian(pixels) : Mask(pixels, 0)) & layout.Alpha) != 0)
                return true;
        return false;
    }

    private static int Number(ReadOnlySpan<byte> file, int at) => BinaryPrimitives.ReadInt32LittleEndian(file[at..]);

    private static uint Mask(ReadOnlySpan<byte> file, int at) => BinaryPrimitives.ReadUInt32LittleEndian(file[at..]);
}
