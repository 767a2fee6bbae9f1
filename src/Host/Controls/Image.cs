using SkiaSharp;

namespace Storvane.Host;

/// <summary>How a picture fills a box of another shape.</summary>
public enum ImageFit
{
    Stretch,

    /// <summary>All of it shows, with room left at two sides.</summary>
    Contain,

    /// <summary>It fills the box, and two of its sides are cut.</summary>
    Cover,
}

/// <summary>A picture, with rounded corners if wanted.</summary>
public class Image : Control
{
    private static readonly SKSamplingOptions Shrinking = new(SKFilterMode.Linear, SKMipmapMode.Linear);
    private static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear);
    private readonly SKPaint _paint = new() { IsAntialias = true };

    /// <summary>The picture; it stays its owner's. Nothing is drawn without one.</summary>
    public Texture? Texture { get; set; }

    public ImageFit Fit { get; set; }
    public float Radius { get; set; }

    /// <summary>Multiplies the picture's colours.</summary>
    public SKColor Tint
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            _paint.ColorFilter?.Dispose();
            _paint.ColorFilter = SKColorFilter.CreateBlendMode(value, SKBlendMode.Modulate);
        }
    } = SKColors.White;

    /// <summary>As wide as its room and as high as the picture's shape asks.</summary>
    protected override SKSize MeasureContent(SKSize room)
    {
        if (Texture is not { Width: > 0 } texture)
            return default;
        var width = float.IsFinite(room.Width) ? room.Width : texture.Width;
        var height = width * texture.Height / texture.Width;
        return height <= room.Height || Fit != ImageFit.Contain
            ? new SKSize(width, height)
            : new SKSize(room.Height * texture.Width / texture.Height, room.Height);
    }

    protected override void DrawContent(SKCanvas canvas)
    {
        if (Texture is not { Disposed: false } texture || Box.IsEmpty)
            return;
        var source = SKRect.Create(texture.Width, texture.Height);
        var target = Fit == ImageFit.Contain ? Box.AspectFit(source.Size) : Box;
        if (Fit == ImageFit.Cover)
            source = source.AspectFit(target.Size);
        if (Radius > 0)
        {
            using var corners = new SKRoundRect(target, Radius);
            canvas.ClipRoundRect(corners, antialias: true);
        }
        var (_, picture, shrinks) = texture.ImageAt(canvas.TotalMatrix.MapVector(0, target.Height).Length / source.Height);
        var (across, down) = ((float)picture.Width / texture.Width, (float)picture.Height / texture.Height);
        source = new SKRect(source.Left * across, source.Top * down, source.Right * across, source.Bottom * down);
        canvas.DrawImage(picture, source, target, shrinks ? Shrinking : Smooth, _paint);
    }
}
