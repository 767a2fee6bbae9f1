using System.Buffers.Binary;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>DDS: pictures as graphics cards keep them. Only the largest of their sizes is used.</summary>
internal static class DdsPicture
{
    private const int HeaderSize = 128;
    private const uint HasAlpha = 0x1, AlphaOnly = 0x2, HasCode = 0x4, HasColours = 0x40, Luminance = 0x20000;

    public static Texture? Read(ReadOnlySpan<byte> file)
    {
        if (file.Length < HeaderSize || Number(file, 4) != HeaderSize - 4)
            return null;

        var pixels = file[HeaderSize..];
        var (width, height) = ((int)Number(file, 16), (int)Number(file, 12));
        var flags = Number(file, 80);
        if ((flags & HasCode) != 0)
        {
            var code = file.Slice(84, 4);
            return code.SequenceEqual("DXT1"u8) ? BlockPicture.Read(pixels, width, height, withAlpha: false)
                : code.SequenceEqual("DXT5"u8) ? BlockPicture.Read(pixels, width, height, withAlpha: true)
                : null;
        }

        if ((flags & HasColours) != 0)
        {
            var size = (int)Number(file, 88) / 8;
            var alpha = (flags & HasAlpha) != 0 ? Number(file, 104) : 0;
            return size is < 2 or > 4
                ? null
                : new PixelLayout(size, Number(file, 92), Number(file, 96), Number(file, 100), alpha).ToTexture(pixels, width, height);
        }
        return (flags & (AlphaOnly | Luminance)) is AlphaOnly or Luminance ? PixelLayout.AlphaOnly.ToTexture(pixels, width, height) : null;
    }

    private static uint Number(ReadOnlySpan<byte> file, int at) => BinaryPrimitives.ReadUInt32LittleEndian(file[at..]);
}
