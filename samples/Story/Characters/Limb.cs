using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>
/// Sleeves and arms: two round ends and what lies between them. Light and shadow run along the sides only, so that two limbs meet
/// at a joint without a seam.
/// </summary>
internal static class Limb
{
    public static void Draw(
        Form form, SKPoint from, float fromWidth, SKPoint to, float toWidth, SKColor colour, SKColor shade, bool lit = true)
    {
        using var limb = Outline(from, fromWidth, to, toWidth);
        var across = Across(form, from, to);
        var (dark, bright) = (from - across.Times(fromWidth), from + across.Times(fromWidth));
        form.Sheet.Fill(limb, SKShader.CreateLinearGradient(
            dark, bright, [shade, colour.To(shade, .25f), colour, colour], [.02f, .34f, .62f, 1], SKShaderTileMode.Clamp));
        if (!lit)
            return;
        form.Inside(limb, () =>
        {
            var (start, end) = (from + across.Times(fromWidth), to + across.Times(toWidth));
            form.Sheet.Line(start.X, start.Y, end.X, end.Y, 7, form.Rim, 1.6f);
        });
    }

    /// <summary>Lets a sleeve run softly into the cloth of the body, on the side of the neck.</summary>
    public static void Blend(Form form, SKPoint shoulder, float inwards) =>
        Soften(form, shoulder + new SKPoint(inwards * 40, -34), 36, 52, 13);

    /// <summary>Takes away what has been drawn there, so that what lies below shows without an edge.</summary>
    public static void Soften(Form form, SKPoint place, float across, float up, float blur)
    {
        using var oval = Shapes.Oval(place.X, place.Y, across, up);
        form.Sheet.Fill(oval, SKShader.CreateColor(SKColors.Black), blur, SKBlendMode.DstOut);
    }

    /// <summary>A stripe around the limb, at a share of its length.</summary>
    public static void DrawBand(Form form, SKPoint from, SKPoint to, float at, float width, float thickness, SKColor colour)
    {
        var across = Across(form, from, to).Times(width);
        var middle = from + (to - from).Times(at);
        using var band = Shapes.Curve(false, middle - across, middle + (to - from).Times(.018f), middle + across);
        form.Sheet.Stroke(band, thickness, colour);
    }

    /// <summary>From the middle towards the light.</summary>
    private static SKPoint Across(Form form, SKPoint from, SKPoint to)
    {
        var way = (to - from).Times(1 / (to - from).Length);
        var across = new SKPoint(-way.Y, way.X);
        return across.X * form.Light < 0 ? across.Times(-1) : across;
    }

    private static SKPath Outline(SKPoint from, float fromWidth, SKPoint to, float toWidth)
    {
        var way = to - from;
        var across = new SKPoint(-way.Y, way.X).Times(1 / way.Length);
        using var sides = Shapes.Polygon(
            from + across.Times(fromWidth), to + across.Times(toWidth), to - across.Times(toWidth), from - across.Times(fromWidth));
        using var start = Shapes.Oval(from.X, from.Y, fromWidth, fromWidth);
        using var end = Shapes.Oval(to.X, to.Y, toWidth, toWidth);
        using var half = sides.Op(start, SKPathOp.Union);
        return half.Op(end, SKPathOp.Union);
    }
}
