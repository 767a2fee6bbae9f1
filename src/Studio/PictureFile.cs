using SkiaSharp;

namespace Storvane.Studio;

/// <summary>Turns drawings into files.</summary>
public static class PictureFile
{
    /// <summary>Compresses several times faster than the best way, into files that are a fifth larger.</summary>
    private static readonly SKPngEncoderOptions Quick = new(SKPngEncoderFilterFlags.Up, 1);

    public static byte[] ToPng(this SKImage picture)
    {
        using var pixels = picture.PeekPixels();
        using var data = pixels.Encode(Quick)!;
        return data.ToArray();
    }

    public static byte[] ToJpeg(this SKImage picture, int quality)
    {
        using var data = picture.Encode(SKEncodedImageFormat.Jpeg, quality);
        return data.ToArray();
    }
}
