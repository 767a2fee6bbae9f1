using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Storvane.Host;

public enum TextureFilter { Smooth, Pixels }

public enum TextureWrap { Clamp, Repeat }

/// <summary>A texture with the copy of its picture that suits the scale it is drawn at, and whether that copy still shrinks much.</summary>
public readonly record struct SeenTexture(Texture Texture, SKImage Image, bool Shrinks);

/// <summary>
/// A picture that materials and sprites draw. Texture coordinates and raw pixels start at the bottom left;
/// the drawing library's pictures start at the top. This class converts between them.
/// </summary>
public class Texture : IDisposable
{
    /// <summary>
    /// A file of a few bytes can announce a picture that fills the memory. So with more than <c>ManyPixels</c>, a file must have as many
    /// bytes as a real picture needs, and one with more than <c>MostPixels</c> isn't read.
    /// </summary>
    private const long ManyPixels = 1 << 24, MostPixels = 1 << 26;

    private const int MostPixelsPerByte = 150;

    /// <summary>The longer side from which a picture gets a half-size copy. Smaller ones cost little, however they are drawn.</summary>
    private const int LargeSide = 512;

    /// <summary>The scale below which the half-size copy is drawn: the geometric mean of 1 and 0.5.</summary>
    private const float HalfBelow = 0.7f;

    /// <summary>How often <see cref="FreeUnseen"/> finds a whole picture unused before it is freed.</summary>
    private const int MostRests = 1;

    /// <summary>Those whose whole picture was decoded again, because it was drawn large.</summary>
    [ThreadStatic]
    private static List<Texture>? _enlarged;

    private SKImage? _image;
    private SKImage? _half;

    /// <summary>The file, to decode the whole picture again when only its half-size copy was kept.</summary>
    private SKData? _file;

    private bool _isDecoding;

    private int _rests;

    /// <summary>Takes over the picture.</summary>
    public Texture(SKImage image, string name = "")
    {
        _image = image;
        Name = name;
        Width = image.Width;
        Height = image.Height;
    }

    private protected Texture(int width, int height, string name)
    {
        Name = name;
        Width = width;
        Height = height;
    }

    /// <summary>A plain white pixel, shared, never freed.</summary>
    public static Texture White { get; } = new BuiltIn(SKColors.White, "white");

    /// <summary>A plain black pixel, shared, never freed.</summary>
    public static Texture Black { get; } = new BuiltIn(SKColors.Black, "black");

    public string Name { get; set; }
    public int Width { get; private protected set; }
    public int Height { get; private protected set; }
    public TextureFilter Filter { get; set; }
    public TextureWrap Wrap { get; set; }
    public bool Disposed { get; private set; }

    /// <summary>
    /// Each pixel is four numbers, not a colour and its opacity: effects get them as they are, also where the fourth is 0.
    /// </summary>
    public bool IsData { get; set; }

    /// <summary>Grows with every change of the picture, so that whoever prepared a paint from it knows.</summary>
    public int Version { get; private set; }

    /// <summary>The picture as the drawing library has it, top row first.</summary>
    public virtual SKImage Image => _image ??= DecodeAgain() ?? throw new ObjectDisposedException(Name);

    /// <summary>Decodes PNG, JPEG, WebP and what else the library knows; null for a broken file.</summary>
    /// <param name="premultiplied">Best for drawing, but fully transparent pixels lose their colour.</param>
    public static Texture? Decode(ReadOnlySpan<byte> file, string name = "", bool premultiplied = true)
    {
        var data = SKData.CreateCopy(file);
        using var bitmap = Decode(OpenFile(data), premultiplied);
        if (bitmap is not null && premultiplied && Math.Max(bitmap.Width, bitmap.Height) >= LargeSide)
            return new Texture(ToImage(bitmap), name) { _half = Halve(bitmap), _file = data };
        data.Dispose();
        return bitmap is null ? null : new Texture(ToImage(bitmap), name);
    }

    /// <summary>
    /// The picture for being drawn at this scale. Large ones have a copy of half the size, which spares the graphics card
    /// most of the work and the memory in a window smaller than the story's canvas. It serves, too, until the whole one is there.
    /// </summary>
    public SeenTexture ImageAt(float scale) => _half is not null && Filter == TextureFilter.Smooth && (scale < HalfBelow || !HasWhole())
        ? new SeenTexture(this, _half, scale < HalfBelow / 2)
        : new SeenTexture(this, Image, scale < HalfBelow);

    /// <summary>The picture for being drawn at any scale.</summary>
    public SeenTexture Whole => ImageAt(1) with { Shrinks = true };

    /// <summary>The picture for this scale. Frees the whole one when the half-size copy is enough.</summary>
    internal SKImage KeepFor(float scale)
    {
        var seen = ImageAt(scale).Image;
        if (seen == _half)
            FreeWhole();
        return seen;
    }

    /// <summary>Frees whole pictures that aren't drawn large any more, or not at all. To be called every few seconds.</summary>
    internal static void FreeUnseen() => _enlarged?.RemoveAll(texture =>
    {
        if (!texture.Disposed && texture._rests++ < MostRests)
            return false;
        texture.FreeWhole();
        return true;
    });

    /// <summary>Makes a texture from tight rows, bottom row first, with 4 bytes a pixel (RGBA, straight alpha) or 3 (RGB).</summary>
    public static Texture FromPixels(int width, int height, ReadOnlySpan<byte> pixels, string name = "") =>
        new(ToImage(width, height, pixels), name);

    /// <summary>Shows other pixels under the same texture, for moving pictures.</summary>
    public void Replace(int width, int height, ReadOnlySpan<byte> pixels) => Replace(ToImage(width, height, pixels));

    /// <summary>Shows another picture under the same texture; takes it over.</summary>
    public void Replace(SKImage image)
    {
        ObjectDisposedException.ThrowIf(Disposed, this);
        Free();
        _image = image;
        Width = image.Width;
        Height = image.Height;
        Changed();
    }

    /// <summary>Marks the colours as premultiplied, that is, as already multiplied by their opacity.</summary>
    public void TakeAsPremultiplied()
    {
        using var pixels = Image.PeekPixels();
        if (pixels.AlphaType == SKAlphaType.Unpremul)
            Replace(SKImage.FromPixelCopy(pixels.WithAlphaType(SKAlphaType.Premul)));
    }

    /// <summary>One pixel, counted from the bottom left; from the half-size copy where only that is kept.</summary>
    public SKColor ReadPixel(int x, int y)
    {
        var image = _image is null && _half is not null ? _half : Image;
        Span<byte> rgba = stackalloc byte[4];
        Read(image, rgba, x * image.Width / Width, (Height - 1 - y) * image.Height / Height, 1, 1);
        return new SKColor(rgba[0], rgba[1], rgba[2], rgba[3]);
    }

    /// <summary>All pixels as tight RGBA rows, bottom row first.</summary>
    public byte[] ReadPixels()
    {
        var pixels = new byte[Width * Height * 4];
        Read(Image, pixels, 0, 0, Width, Height);
        FlipRows(pixels, Width * 4);
        return pixels;
    }

    /// <summary>A copy of another size.</summary>
    public Texture Resize(int width, int height)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var pixels = bitmap.PeekPixels();
        Image.ScalePixels(pixels, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return new Texture(ToImage(bitmap), Name);
    }

    /// <summary>Reverses the order of the rows, in place.</summary>
    public static void FlipRows(Span<byte> pixels, int stride)
    {
        var row = new byte[stride];
        for (int low = 0, high = pixels.Length - stride; low < high; low += stride, high -= stride)
        {
            pixels.Slice(low, stride).CopyTo(row);
            pixels.Slice(high, stride).CopyTo(pixels[low..]);
            row.CopyTo(pixels[high..]);
        }
    }

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing)
    {
        PictureMemory.NoteFreed((_image?.Info.BytesSize64 ?? 0) + (_half?.Info.BytesSize64 ?? 0));
        Disposed = true;
        Free();
    }

    private protected void Changed() => Version++;

    private void Free()
    {
        _image?.Dispose();
        _half?.Dispose();
        _file?.Dispose();
        _image = _half = null;
        _file = null;
    }

    private void FreeWhole()
    {
        if (_half is null || _image is null)
            return;
        PictureMemory.NoteFreed(_image.Info.BytesSize64);
        _image.Dispose();
        _image = null;
    }

    /// <summary>Whether the whole picture is in memory. If not, starts to decode it in the background.</summary>
    private bool HasWhole()
    {
        _rests = 0;
        if (_image is null && !_isDecoding)
        {
            _isDecoding = true;
            var codec = OpenFile(_file!);
            MainThread.Beside(() => DecodeWhole(codec), whole => PictureUploads.Move(whole, Take));
        }
        return _image is not null;
    }

    private void Take(SKImage? whole)
    {
        // One that fails isn't tried again.
        _isDecoding = whole is null;
        if (Disposed || _image is not null)
            whole?.Dispose();
        else
        {
            _image = whole;
            (_enlarged ??= []).Add(this);
        }
    }

    private SKImage? DecodeAgain() => _file is null ? null : DecodeWhole(OpenFile(_file));

    private static SKImage? DecodeWhole(SKCodec? codec)
    {
        using var bitmap = Decode(codec, premultiplied: true);
        return bitmap is null ? null : ToImage(bitmap);
    }

    private static SKCodec? OpenFile(SKData file)
    {
        var codec = SKCodec.Create(file);
        var most = Math.Clamp(file.Size * MostPixelsPerByte, ManyPixels, MostPixels);
        if (codec is null || (long)codec.Info.Width * codec.Info.Height <= most)
            return codec;
        codec.Dispose();
        return null;
    }

    /// <summary>Frees the codec.</summary>
    private static SKBitmap? Decode(SKCodec? codec, bool premultiplied)
    {
        using var ended = codec;
        if (codec is null)
            return null;
        // Graphics cards take this order of colours as it is.
        var alpha = codec.Info.IsOpaque ? SKAlphaType.Opaque : premultiplied ? SKAlphaType.Premul : SKAlphaType.Unpremul;
        var bitmap = new SKBitmap(new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, alpha));
        if (codec.GetPixels(bitmap.Info, bitmap.GetPixels()) == SKCodecResult.Success)
            return bitmap;
        bitmap.Dispose();
        return null;
    }

    private static SKImage? Halve(SKBitmap bitmap)
    {
        var size = new SKSizeI((bitmap.Width + 1) / 2, (bitmap.Height + 1) / 2);
        using var half = bitmap.Resize(size, new SKSamplingOptions(SKFilterMode.Linear));
        return half is null ? null : ToImage(half);
    }

    /// <summary>Shares the pixels, which nobody may change any more.</summary>
    private static SKImage ToImage(SKBitmap bitmap)
    {
        bitmap.SetImmutable();
        return SKImage.FromBitmap(bitmap);
    }

    private unsafe void Read(SKImage image, Span<byte> target, int x, int top, int width, int height)
    {
        var info = new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        fixed (byte* start = target)
            if (!image.ReadPixels(info, (nint)start, info.RowBytes, x, top))
                throw new InvalidOperationException($"The pixels of '{Name}' can't be read.");
    }

    private static SKImage ToImage(int width, int height, ReadOnlySpan<byte> pixels)
    {
        var count = checked(width * height);
        var hasAlpha = pixels.Length == count * 4;
        if (count == 0 || !hasAlpha && pixels.Length != count * 3)
            throw new ArgumentException($"{pixels.Length} bytes are no picture of {width}×{height}.", nameof(pixels));

        // In native memory, to spare the garbage collector: a video makes thirty such pictures a second.
        var alpha = hasAlpha ? SKAlphaType.Unpremul : SKAlphaType.Opaque;
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, alpha));
        var rows = bitmap.GetPixelSpan();
        for (var y = 0; y < height; y++)
        {
            var target = rows.Slice((height - 1 - y) * width * 4, width * 4);
            if (hasAlpha)
                pixels.Slice(y * width * 4, width * 4).CopyTo(target);
            else
                WidenRow(pixels.Slice(y * width * 3, width * 3), MemoryMarshal.Cast<byte, uint>(target));
        }
        return ToImage(bitmap);
    }

    /// <summary>Optimised from the first call: otherwise a film's first pictures would take too long.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void WidenRow(ReadOnlySpan<byte> rgb, Span<uint> rgba)
    {
        for (int x = 0, i = 0; x < rgba.Length; x++, i += 3)
            rgba[x] = rgb[i] | (uint)rgb[i + 1] << 8 | (uint)rgb[i + 2] << 16 | 0xFF000000;
    }

    private sealed class BuiltIn(SKColor color, string name) : Texture(Pixel(color), name)
    {
        protected override void Dispose(bool disposing) { }

        private static SKImage Pixel(SKColor color)
        {
            using var bitmap = new SKBitmap(1, 1);
            bitmap.SetPixel(0, 0, color);
            return SKImage.FromBitmap(bitmap);
        }
    }
}
