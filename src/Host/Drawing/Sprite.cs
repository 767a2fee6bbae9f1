using SkiaSharp;

namespace Storvane.Host;

/// <summary>A whole picture with its lower left corner at the object's place, a pixel a unit unless sized.</summary>
public sealed class Sprite : Drawable
{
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
        var area = new SKRect(0, 0, Width, Height);
        if (!Material.Look.IsPlain)
        {
            canvas.DrawRect(area, PaintFor(Texture, area.Size));
            return;
        }

        canvas.Translate(0, Height);
        canvas.Scale(1, -1);
        var seen = canvas.TotalMatrix.MapVector(0, Height).Length / Texture.Height;
        canvas.DrawImage(Texture.ImageAt(seen), area, Look.Sampling(Texture), PaintFor(Texture, SKSize.Empty));
    }
}
