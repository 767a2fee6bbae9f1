/*
 * Decodes packed blocks into rows of RGBA for a texture. Read walks the blocks from left to right
 * and from top to bottom, and fills the same 16 scratch pixels for each: ReadColours writes all
 * four channels, then ReadAlpha replaces the fourth if the format stores its own. The part that
 * lies inside the picture is then copied out.
 */
using System.Buffers.Binary;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Pictures in blocks of 4×4 pixels: two colours and the two between them, and the same for transparency (DXT1 and DXT5).
/// </summary>
internal static class BlockPicture
{
    public static Texture Read(ReadOnlySpan<byte> blocks, int width, int height, bool withAlpha)
    {
        var blockSize = withAlpha ? 16 : 8;
        // Sides round up to whole blocks: 5×5 pixels need 2×2 blocks, 32 bytes without alpha.
        // Counting in long keeps a huge size from wrapping round and passing.
        if (width <= 0 || height <= 0 || (width + 3L) / 4 * ((height + 3L) / 4) * blockSize > blocks.Length)
            throw new InvalidDataException($"{blocks.Length} bytes are too few for {width}×{height} pixels.");

        var rgba = new byte[checked(width * height * 4)];
        Span<byte> block = stackalloc byte[16 * 4];
        for (var y = 0; y < height; y += 4)
            for (var x = 0; x < width; x += 4)
            {
                // The colours are the last 8 bytes of a block. They must be read before the alpha,
                // because they overwrite all of it.
                ReadColours(blocks[(blockSize - 8)..], block, opaque: withAlpha);
                if (withAlpha)
                    ReadAlpha(blocks, block);
                blocks = blocks[blockSize..];

                for (var row = 0; row < Math.Min(4, height - y); row++)
                    block.Slice(row * 16, Math.Min(4, width - x) * 4).CopyTo(rgba.AsSpan(((y + row) * width + x) * 4));
            }
        return Texture.FromPixels(width, height, rgba);
    }

    private static void ReadColours(ReadOnlySpan<byte> source, Span<byte> block, bool opaque)
    {
        var (first, second) = (BinaryPrimitives.ReadUInt16LittleEndian(source), BinaryPrimitives.ReadUInt16LittleEndian(source[2..]));
        Span<byte> palette = stackalloc byte[4 * 4];
        Widen(first, palette);
        Widen(second, palette[4..]);
        for (var i = 0; i < 4; i++)
        {
            // The loop covers alpha too. Ends of 90 and 30 give 70 and 50, or else 60 and 0, which
            // makes the fourth entry clear black.
            var (a, b) = (palette[i], palette[4 + i]);
            // The order of the two colours tells whether the fourth is between them too or stands for "nothing here".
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
        // The shift drops the two end values and leaves 3 bits a pixel, the first pixel lowest.
        // Ends of 200 and 100 make step 2 (6 × 200 + 100) / 7 = 185; ends of 100 and 200 make it
        // (4 × 100 + 200) / 5 = 120.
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

    private static void Widen(ushort colour, Span<byte> rgba)
    {
        // Scaling by 255 / 31 lets the highest value reach full brightness: 31 becomes 255, and 16
        // becomes 131.
        rgba[0] = (byte)((colour >> 11) * 255 / 31);
        rgba[1] = (byte)((colour >> 5 & 63) * 255 / 63);
        rgba[2] = (byte)((colour & 31) * 255 / 31);
        rgba[3] = 255;
    }
}
