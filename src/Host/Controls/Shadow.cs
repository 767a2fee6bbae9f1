using SkiaSharp;

namespace Storvane.Host;

/// <summary>
/// Soft shadows around rounded boxes. Each corner radius is blurred once and then stretched, because blurring every frame costs
/// more than all the rest of a panel. The inside is left out, so that a see-through panel doesn't darken itself.
/// </summary>
internal static class Shadow
{
    private const float Blur = 14;
    private const int Drop = 6;
    private const int Reach = 36;

    private static readonly Dictionary<int, (SKImage Picture, SKLattice Parts)> Pictures = [];
    private static readonly SKPaint Paint = new();

    public static void Draw(SKCanvas canvas, SKRect box, float radius, float opacity)
    {
        var corner = (int)MathF.Ceiling(radius);
        if (!Pictures.TryGetValue(corner, out var shadow))
            shadow = Pictures[corner] = Make(corner);
        Paint.Color = SKColors.White.WithAlpha((byte)(255 * Math.Min(opacity, 1)));
        box.Inflate(Reach, Reach);
        canvas.DrawImageLattice(shadow.Picture, shadow.Parts, box, SKFilterMode.Linear, Paint);
    }

    private static (SKImage Picture, SKLattice Parts) Make(int corner)
    {
        var size = 2 * (Reach + corner) + 1;
        using var surface = SKSurface.Create(new SKImageInfo(size, size));
        var box = new SKRect(Reach, Reach, size - Reach, size - Reach);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.Black.WithAlpha(0x70) };
        paint.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, Blur);
        surface.Canvas.DrawRoundRect(SKRect.Create(box.Left, box.Top + Drop, box.Width, box.Height), corner, corner, paint);
        paint.MaskFilter.Dispose();
        paint.MaskFilter = null;
        paint.BlendMode = SKBlendMode.Clear;
        surface.Canvas.DrawRoundRect(box, corner, corner, paint);

        // Nine parts, of which the middle one is empty and not worth a pixel's work.
        int[] cuts = [size / 2, size / 2 + 1];
        var kinds = new SKLatticeRectType[9];
        kinds[4] = SKLatticeRectType.Transparent;
        return (surface.Snapshot(), new SKLattice { XDivs = cuts, YDivs = cuts, RectTypes = kinds, Colors = new SKColor[9] });
    }
}
