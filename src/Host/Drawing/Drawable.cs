using SkiaSharp;

namespace Storvane.Host;

/// <summary>Something that a <see cref="WorldObject"/> shows, in that object's own coordinates, y up.</summary>
public abstract class Drawable : IDisposable
{
    private readonly PreparedPaint _paint = new();

    protected Drawable(Material material) => Material = material;

    /// <summary>May be shared; it is not freed with the drawable.</summary>
    public Material Material { get; set; }

    /// <summary>Multiplies the material's colour.</summary>
    public SKColorF Color { get; set; } = new(1, 1, 1);

    /// <summary>The box of what is drawn, in the object's coordinates.</summary>
    public abstract Bounds LocalBounds { get; }

    /// <summary>Draws on a canvas that already has the object's coordinates.</summary>
    public abstract void Draw(SKCanvas canvas);

    public virtual void Dispose()
    {
        _paint.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>The drawable's colour times the material's.</summary>
    protected SKColorF FullColor => Color * Material.Color;

    /// <summary>The paint for a picture stretched over a size; kept until something about it changes.</summary>
    protected SKPaint PaintFor(SeenTexture picture, SKSize size) => _paint.For(Material, picture, FullColor, size);

    /// <summary>The paint for a picture in texture coordinates, for drawables whose corners carry the colour.</summary>
    protected SKPaint UntintedPaintFor(SeenTexture picture) => _paint.For(Material, picture);
}
