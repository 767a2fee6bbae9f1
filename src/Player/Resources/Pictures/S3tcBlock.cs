using System.Buffers.Binary;

namespace Storvane.Player;

/// <summary>S3TC: each pixel has one of two colours or a mix of them; the same goes for its opacity.</summary>
internal static class S3tcBlock
{
    public static readonly BlockLayout Dxt1 = new(8, (block, pixels) => ReadColors(block, pixels, opaque: false));

    public static readonly BlockLayout Dxt5 = new(16, (block, pixels) =>
    {
        ReadColors(block[8..], pixels, opaque: true);
        ReadAlpha(block, pixels);
    });

    private static void ReadColors(ReadOnlySpan<byte> source, Span<byte> block, bool opaque)
    {
        var (first, second) = (BinaryPrimitives.ReadUInt16LittleEndian(source), BinaryPrimitives.ReadUInt16LittleEndian(source[2..]));
        Span<byte> palette = stackalloc byte[4 * 4];
        Widen(first, palette);
        Widen(second, palette[4..]);
        for (var i = 0; i < 4; i++)
        {
            var (a, b) = (palette[i], palette[4 + i]);
            // The order of the two colours tells whether the fourth is a mix too or means a transparent pixel.
            (palette[8 + i], palette[12 + i]) = opaque || first > second
                ? ((byte)((2 * a + b) / 3), (byte)((a + 2 * b) / 3))
                : ((byte)((a + b) / 2), (byte)0);
        }

        var choices = BinaryPrimitives.ReadUInt32LittleEndian(source[4..]);
        for (var i = 0; i < 16; i++, choices >>= 2)
            palette.Slice((int)(choices & 3) * 4, 4).CopyTo(block[(i * 4)..]);
    }

    private static void ReadAlpha(ReadOnlySpan<byte> source, Span<byte> block)
    {
        int first = source[0], second = source[1];
        var choices = BinaryPrimitives.ReadUInt64LittleEndian(source) >> 16;
        for (var i = 0; i < 16; i++, choices >>= 3)
            block[i * 4 + 3] = (byte)((int)(choices & 7) switch
            {
                0 => first,
                1 => second,
                var step when first > second => ((8 - step) * first + (step - 1) * second) / 7,
                6 => 0,
                7 => 255,
                var step => ((6 - step) * first + (step - 1) * second) / 5,
            });
    }

    private static void Widen(ushort color, Span<byte> rgba)
    {
        rgba[0] = (byte)((color >> 11) * 255 / 31);
        rgba[1] = (byte)((color >> 5 & 63) * 255 / 63);
        rgba[2] = (byte)((color & 31) * 255 / 31);
        rgba[3] = 255;
    }
}
