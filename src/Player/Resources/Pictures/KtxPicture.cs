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
        if (Number(file, 12) != 0x04030201)
            return null;

        var (width, height) = (Number(file, 36), Number(file, 40));
        var levels = file[(HeaderSize + Math.Max(Number(file, 60), 0))..];
        var pixels = levels.Slice(4, Number(levels, 0));
        // Rows may be padded; the size of the whole tells.
        var stride = height > 0 ? pixels.Length / height : 0;
        switch (Number(file, 28))
        {
            case 0x1907:
                return PixelLayout.Rgb.ToTexture(pixels, width, height, stride: stride);
            case 0x1908:
                return PixelLayout.Rgba.ToTexture(pixels, width, height);
            case 0x8056:
                return PixelLayout.Rgba4444.ToTexture(pixels, width, height, stride: stride);
            case 0x8D62:
                return PixelLayout.Rgb565.ToTexture(pixels, width, height, stride: stride);
            case 0x83F1:
                return BlockPicture.Read(pixels, width, height, withAlpha: false);
            case 0x83F3:
                return BlockPicture.Read(pixels, width, height, withAlpha: true);
            case var format:
                Log.Warn($"KTX pictures of format 0x{format:X} can't be shown here");
                return null;
        }
    }

    private static int Number(ReadOnlySpan<byte> file, int at) => BinaryPrimitives.ReadInt32LittleEndian(file[at..]);
}
