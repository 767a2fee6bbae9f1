using SkiaSharp;

namespace Storvane.Samples.Story;

internal static class SoftDisc
{
    /// <summary>
    /// A white disc around the middle, to which effects give its colour. Its alpha runs from the centre, at 0, to the edge, at 1.
    /// </summary>
    public static void Disc(this Sheet sheet, float radius, params (float At, float Alpha)[] alphas)
    {
        using var disc = Shapes.Oval(0, 0, radius, radius);
        sheet.Fill(disc, SKShader.CreateRadialGradient(SKPoint.Empty, radius,
            [.. alphas.Select(stop => SKColors.White.Fade(stop.Alpha))], [.. alphas.Select(stop => stop.At)], SKShaderTileMode.Clamp));
    }
}
