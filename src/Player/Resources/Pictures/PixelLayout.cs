using System.Numerics;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>Raw pixels that are one number each, with a mask for every channel. A channel without a mask is 255.</summary>
/// <param name="Size">Bytes a pixel.</param>
internal readonly record struct PixelLayout(int Size, uint Red, uint Green, uint Blue, uint Alpha) : IPictureLayout
{
    public static readonly PixelLayout Rgb = new(3, 0xFF, 0xFF00, 0xFF0000, 0);
    public static readonly PixelLayout Bgr = new(3, 0xFF0000, 0xFF00, 0xFF, 0);
    public static readonly PixelLayout Rgba = new(4, 0xFF, 0xFF00, 0xFF0000, 0xFF000000);
    public static readonly PixelLayout Bgra = new(4, 0xFF0000, 0xFF00, 0xFF, 0xFF000000);
    public static readonly PixelLayout Argb = new(4, 0xFF00, 0xFF0000, 0xFF000000, 0xFF);
    public static readonly PixelLayout Rgb565 = new(2, 0xF800, 0x07E0, 0x001F, 0);
    public static readonly PixelLayout Rgba4444 = new(2, 0xF000, 0x0F00, 0x00F0, 0x000F);
    public static readonly PixelLayout AlphaOnly = new(1, 0, 0, 0, 0xFF);

    public long Length(int width, int height) => (long)width * height * Size;

    public Texture ToTexture(ReadOnlySpan<byte> data, int width, int height) => ToTexture(data, width, height, topFirst: false);

    /// <summary>Reads a picture whose rows follow each other without gaps, or with <paramref name="stride"/> bytes each.</summary>
    public Texture ToTexture(ReadOnlySpan<byte> data, int width, int height, bool topFirst, int stride = 0)
    {
        var rowSize = checked(width * Size);
        stride = Math.Max(stride, rowSize);
        if (width <= 0 || height <= 0 || data.Length < (long)stride * (height - 1) + rowSize)
            throw new InvalidDataException($"{data.Length} bytes are too few for {width}×{height} pixels.");

        Channel red = new(Red), green = new(Green), blue = new(Blue), alpha = new(Alpha);
        var rgba = new byte[checked(width * height * 4)];
        var at = 0;
        for (var y = 0; y < height; y++)
        {
            var row = data.Slice(y * stride, rowSize);
            for (var x = 0; x < rowSize; x += Size)
            {
                uint pixel = 0;
                for (var i = Size - 1; i >= 0; i--)
                    pixel = pixel << 8 | row[x + i];
                rgba[at++] = red.Of(pixel);
                rgba[at++] = green.Of(pixel);
                rgba[at++] = blue.Of(pixel);
                rgba[at++] = alpha.Of(pixel);
            }
        }
        if (topFirst)
            Texture.FlipRows(rgba, width * 4);
        return Texture.FromPixels(width, height, rgba);
    }

    private readonly struct Channel(uint mask)
    {
        private readonly int _shift = mask == 0 ? 0 : BitOperations.TrailingZeroCount(mask);
        private readonly uint _largest = mask == 0 ? 0 : mask >> BitOperations.TrailingZeroCount(mask);

        public byte Of(uint pixel) => _largest switch
        {
            0 => 255,
            255 => (byte)(pixel >> _shift),
            _ => (byte)((ulong)(pixel >> _shift & _largest) * 255 / _largest),
        };
    }
}
