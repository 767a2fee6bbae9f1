using SkiaSharp;

namespace Storvane.Host;

/// <summary>A whole picture with its lower left corner at the object's place. A pixel is a unit, unless it is given another size.</summary>
public sealed class Sprite : Drawable
{
    private static readonly SKPoint[] TexCoords = [new(0, 0), new(1, 0), new(0, 1), new(1, 1)];
    private static readonly ushort[] Indices = [0, 2, 1, 2, 3, 1];

    private SKVertices? _quad;
    private (float, float, SKColor) _quadMade;

    public Sprite(Texture texture, Material material) : base(material)
    {
        Texture = texture;
        Width = texture.Width;
        Height = texture.Height;
    }

    /// <summary>Drawn in place of the material's main texture. Not freed with the sprite.</summary>
    public Texture Texture { get; set; }

    public float Width { get; set; }
    public float Height { get; set; }

    public override Bounds LocalBounds => Bounds.OfSize(Width, Height);

    public override void Draw(SKCanvas canvas)
    {
        var picture = Texture.ImageAt(canvas.TotalMatrix.MapVector(0, Height).Length / Texture.Height);
        if (Material.Look.IsPlain)
            canvas.DrawVertices(TintedQuad(), SKBlendMode.Modulate, UntintedPaintFor(picture));
        else
            canvas.DrawRect(0, 0, Width, Height, PaintFor(picture, new SKSize(Width, Height)));
    }

    public override void Dispose()
    {
        _quad?.Dispose();
        base.Dispose();
    }

    /// <summary>Two triangles that carry the colour: so sprites of different tints share a paint and are drawn in one batch.</summary>
    private SKVertices TintedQuad()
    {
        var color = (SKColor)FullColor.Clamp();
        if (_quad is not null && _quadMade == (Width, Height, color))
            return _quad;

        _quad?.Dispose();
        _quadMade = (Width, Height, color);
        SKPoint[] corners = [new(0, 0), new(Width, 0), new(0, Height), new(Width, Height)];
        return _quad = SKVertices.CreateCopy(SKVertexMode.Triangles, corners, TexCoords, [color, color, color, color], Indices);
    }
}
