using SkiaSharp;

namespace Storvane.Studio;

/// <summary>How people and things are painted: a soft two-tone form and one warm edge on the side that the light comes from.</summary>
public sealed class Form(Sheet sheet, float light)
{
    public Sheet Sheet => sheet;

    /// <summary>1 when the light comes from the right, −1 from the left.</summary>
    public float Light => light;

    /// <summary>The warm light that catches an edge.</summary>
    public SKColor Rim { get; init; } = Palette.Cream.To(Palette.Amber, 0.25f).Fade(0.62f);

    /// <param name="shade">How far the shadow reaches in from the dark side.</param>
    /// <param name="rim">How wide the lit edge is.</param>
    public void Fill(SKPath shape, SKColor color, SKColor dark, float shade = 16, float rim = 5, float soft = 7)
    {
        sheet.Fill(shape, color);
        if (shade > 0)
            Edge(shape, dark, new SKPoint(light * shade, -shade * 0.3f), soft);
        if (rim > 0)
            Edge(shape, Rim, new SKPoint(-light * rim, rim * 0.35f), 1.8f);
    }

    /// <summary>Colours one edge of a shape: the part that a moved copy of it wouldn't cover.</summary>
    public void Edge(SKPath shape, SKColor color, SKPoint move, float soft)
    {
        Inside(shape, () =>
        {
            var canvas = sheet.Canvas;
            var box = shape.Bounds;
            box.Inflate(60, 60);
            canvas.SaveLayer(box, null);
            using (var paint = new SKPaint { Color = color })
                canvas.DrawRect(box, paint);
            canvas.Translate(move);
            sheet.Fill(shape, SKShader.CreateColor(SKColors.Black), soft, SKBlendMode.DstOut);
            canvas.Restore();
        });
    }

    /// <summary>Draws only within a shape.</summary>
    public void Inside(SKPath shape, Action draw)
    {
        sheet.Canvas.Save();
        sheet.Canvas.ClipPath(shape, SKClipOperation.Intersect, antialias: true);
        draw();
        sheet.Canvas.Restore();
    }
}
