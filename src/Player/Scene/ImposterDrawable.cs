using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// What an object draws in one layer, kept as drawn and repeated over whatever lies behind: so the lights and shadows in it stay what
/// they are while it comes or goes. The material's look answers how much of it is seen at each point.
/// </summary>
internal sealed class ImposterDrawable(SKPicture picture, Vector2 size, Material material) : Drawable(material)
{
    /// <summary>Makes whatever is drawn at all cover fully.</summary>
    private static readonly SKColorFilter Solid = SKColorFilter.CreateColorMatrix(
        [1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 16, 0]);

    private static readonly SKPaint Outline = new() { BlendMode = SKBlendMode.DstIn, ColorFilter = Solid };

    public override Bounds LocalBounds => Bounds.OfSize(size.X, size.Y);

    /// <summary>How far each point is spread, in the object's units: the more, the less there is to see yet.</summary>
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
            // The ground beside the object stays sharp.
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
