using SkiaSharp;

namespace Storvane.Player.Tests;

/// <summary>
/// Small picture files of every kind. Each shows red, green, blue and half-transparent white, from the top left to the bottom right,
/// as 2×2 pixels or as quarters.
/// </summary>
internal static class PictureFiles
{
    public static Dictionary<string, byte[]> All { get; } = new()
    {
        ["png"] = Encode(SKEncodedImageFormat.Png),
        ["webp"] = Encode(SKEncodedImageFormat.Webp),
        // Rows start at the bottom: blue and white, then red and green.
        ["dds, colours in any order"] = Dds(0x41, "", 32, 0xFF0000, 0xFF00, 0xFF, 0xFF000000, "FF0000FF FFFFFF80 0000FFFF 00FF00FF"),
        ["dds, 4 bits a colour"] = Dds(0x41, "", 16, 0xF000, 0xF00, 0xF0, 0xF, "FF00 F8FF 0FF0 0F0F"),
        ["dds, an unknown code"] = Dds(4, "ARGB", 0, 0, 0, 0, 0, "FF0000FF 80FFFFFF FFFF0000 FF00FF00"),
        ["ktx"] = Ktx(0x1908, 2, 2, "0000FFFF FFFFFF80 FF0000FF 00FF00FF"),
        ["tga"] = Tga(2, 0, "FF0000FF FFFFFF80 0000FFFF 00FF00FF"),
        ["tga, top first, in runs"] = Tga(10, 0x20, "80 0000FFFF 02 00FF00FF FF0000FF FFFFFF80"),
        ["bmp"] = Bmp(2, 32, 0, "FF0000FF FFFFFF80 0000FFFF 00FF00FF"),
        ["bmp, top first"] = Bmp(-2, 32, 0, "0000FFFF 00FF00FF FF0000FF FFFFFF80"),
    };

    public static byte[] Dds(uint flags, string code, uint bits, uint red, uint green, uint blue, uint alpha, string pixels, uint size = 2)
    {
        var header = new uint[32];
        (header[0], header[1], header[3], header[4], header[20], header[22]) = (0x20534444, 124, size, size, flags, bits);
        (header[23], header[24], header[25], header[26]) = (red, green, blue, alpha);
        if (code != "")
            header[21] = BitConverter.ToUInt32([.. code.Select(letter => (byte)letter)]);
        return [.. header.SelectMany(BitConverter.GetBytes), .. Hex(pixels)];
    }

    public static byte[] Ktx(int format, int width, int height, string pixels)
    {
        var data = Hex(pixels);
        int[] words = [0x04030201, 0, 0, 0, format, 0, width, height, 0, 0, 1, 1, 4, 0x11111111, data.Length];
        return [.. Hex("AB4B5458203131BB0D0A1A0A"), .. words.SelectMany(BitConverter.GetBytes), .. data];
    }

    public static byte[] Bmp(int height, short bits, int compression, string pixels, string tables = "")
    {
        var extra = Hex(tables);
        var data = Hex(pixels);
        return
        [
            .. "BM"u8, .. Int(54 + extra.Length + data.Length), .. Int(0), .. Int(54 + extra.Length),
            .. Int(40), .. Int(2), .. Int(height), 1, 0, .. BitConverter.GetBytes(bits), .. Int(compression), .. new byte[12],
            .. Int(extra.Length / 4), .. Int(0), .. extra, .. data,
        ];
    }

    public static byte[] Hex(string text) => Convert.FromHexString(text.Replace(" ", ""));

    private static byte[] Int(int number) => BitConverter.GetBytes(number);

    private static byte[] Tga(byte type, byte descriptor, string pixels) =>
        [0, 0, type, .. new byte[9], 2, 0, 2, 0, 32, descriptor, .. Hex(pixels)];

    private static byte[] Encode(SKEncodedImageFormat format)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(2, 2, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        bitmap.Pixels = [SKColors.Red, SKColors.Lime, SKColors.Blue, SKColors.White.WithAlpha(0x80)];
        using var data = bitmap.Encode(format, 100);
        return data.ToArray();
    }
}
