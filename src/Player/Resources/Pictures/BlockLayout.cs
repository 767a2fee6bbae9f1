using Storvane.Host;

namespace Storvane.Player;

/// <summary>Turns a block into the 4×4 pixels that it stands for: rows of RGBA.</summary>
internal delegate void BlockReader(ReadOnlySpan<byte> block, Span<byte> pixels);

/// <summary>Pixels packed for graphics cards in blocks of 4×4, row by row.</summary>
/// <param name="Size">Bytes a block.</param>
internal readonly record struct BlockLayout(int Size, BlockReader Read) : IPictureLayout
{
    /// <summary>Blocks at the edge are whole too.</summary>
    public long Length(int width, int height) => (width + 3L) / 4 * ((height + 3L) / 4) * Size;

    public Texture ToTexture(ReadOnlySpan<byte> blocks, int width, int height)
    {
        if (width <= 0 || height <= 0 || Length(width, height) > blocks.Length)
            throw new InvalidDataException($"{blocks.Length} bytes are too few for {width}×{height} pixels.");

        var rgba = new byte[checked(width * height * 4)];
        Span<byte> block = stackalloc byte[16 * 4];
        for (var y = 0; y < height; y += 4)
            for (var x = 0; x < width; x += 4)
            {
                Read(blocks[..Size], block);
                blocks = blocks[Size..];
                for (var row = 0; row < Math.Min(4, height - y); row++)
                    block.Slice(row * 16, Math.Min(4, width - x) * 4).CopyTo(rgba.AsSpan(((y + row) * width + x) * 4));
            }
        return Texture.FromPixels(width, height, rgba);
    }
}
