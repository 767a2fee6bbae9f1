using SkiaSharp;

namespace Storvane.Host;

/// <summary>A paint made from a material, renewed only when material, picture, colour or size have changed.</summary>
internal sealed class PreparedPaint : IDisposable
{
    private readonly SKPaint _paint = new();
    private (Material?, int, int, Texture?, int, SKColorF, SKSize) _made;

    public SKPaint For(Material material, Texture picture, SKColorF colour, SKSize size)
    {
        (Material?, int, int, Texture?, int, SKColorF, SKSize) wanted =
            (material, material.Version, material.TextureVersions, picture, picture.Version, colour, size);
        if (wanted.Equals(_made))
            return _paint;

        var main = material.Color;
        var product = new SKColorF(colour.Red * main.Red, colour.Green * main.Green, colour.Blue * main.Blue, colour.Alpha * main.Alpha);
        if (material.Look.IsPlain && size.IsEmpty)
        {
            Look.Tint(_paint, material, product);
            material.Look.Blend(_paint, material);
        }
        else
            material.Look.Prepare(_paint, material, picture, product, size.IsEmpty ? new SKSize(1, 1) : size);
        _made = wanted;
        return _paint;
    }

    public void Dispose()
    {
        _paint.Shader = null;
        _paint.ColorFilter = null;
        _paint.Dispose();
    }
}
