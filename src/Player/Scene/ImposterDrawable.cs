using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Repeats the drawing commands of an object in one layer. Unlike a bitmap of it, this blends glows and shadows with what lies behind,
/// also while the object appears or disappears. The material's look tells how much of it is seen at each point.
/// </summary>
internal sealed class ImposterDrawable(SKPicture picture, Vector2 size, Material material) : Drawable(material)
{
    /// <summary>Makes everything opaque that isn't fully transparent.</summary>
    private static readonly SKColorFilter Solid = SKColorFilter.CreateColorMatrix(
        [1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 16, 0]);

    private static readonly SKPaint Outline = new() { BlendMode = SKBlendMode.DstIn, ColorFilter = Solid };

    public override Bounds LocalBounds => Bounds.OfSize(size.X, size.Y);

    /// <summary>The radius of the blur in the object's units. It shrinks while the object appears.</summary>
    private float Haze => Material.GetFloat("haze") * size.Y * (1 - Material.GetFloat("_k"));

    public override void Draw(SKCanvas canvas)
    {
        using var blur = Haze > 0 ? SKImageFilter.CreateBlur(Haze, Haze) : null;
        using var hazy = new SKPaint { ImageFilter = blur };
        canvas.Save();
        canvas.ClipRect(SKRect.Inflate(new SKRect(0, 0, size.X, size.Y), 3 * Haze, 3 * Haze));
        canvas.SaveLayer(new SKCanvasSaveLayerRec { Paint = hazy, Flags = SKCanvasSaveLayerRecFlags.InitializeWithPrevious });
        DrawPicture(canvas);
        if (blur is not null)
        {
            // Keep the blur within the object's outline: the background around it stays sharp.
            canvas.SaveLayer(Outline);
            DrawPicture(canvas);
            canvas.Restore();
        }
        var seen = PaintFor(Texture.White.Whole, new SKSize(size.X, size.Y));
        seen.BlendMode = SKBlendMode.DstIn;
        canvas.DrawPaint(seen);
        canvas.Restore();
        canvas.Restore();
    }

    public override void Dispose()
    {
        picture.Dispose();
        base.Dispose();
    }

    private void DrawPicture(SKCanvas canvas)
    {
        canvas.Save();
        canvas.Translate(0, size.Y);
        canvas.Scale(size.X / picture.CullRect.Width, -size.Y / picture.CullRect.Height);
        canvas.DrawPicture(picture);
        canvas.Restore();
    }
}
