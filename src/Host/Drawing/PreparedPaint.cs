using SkiaSharp;

namespace Storvane.Host;

/// <summary>A paint made from a material, renewed only when material, picture, colour or size have changed.</summary>
internal sealed class PreparedPaint : IDisposable
{
    private readonly SKPaint _paint = new();
    private State _made;

    public SKPaint For(Material material, Texture picture, SKColorF colour, SKSize size)
    {
        var wanted = new State(material, material.Version, material.TextureVersions, picture, picture.Version, colour, size);
        if (wanted != _made)
        {
            material.Look.Prepare(_paint, material, picture, colour, size.IsEmpty ? new SKSize(1, 1) : size);
            _made = wanted;
        }
        return _paint;
    }

    /// <summary>The picture alone, without any colour, to be seen at some scale.</summary>
    public SKPaint For(Material material, Texture picture, float scale)
    {
        var (image, shrinks) = picture.ImageAt(scale);
        var size = new SKSize(image.Width, image.Height);
        var wanted = new State(material, material.Version, material.TextureVersions, picture, picture.Version, default, size, shrinks);
        if (wanted != _made)
        {
            material.Look.PrepareUntinted(_paint, material, picture, image, shrinks);
            _made = wanted;
        }
        return _paint;
    }

    public void Dispose()
    {
        _paint.Shader = null;
        _paint.ColorFilter = null;
        _paint.Dispose();
    }

    /// <summary>Everything that a paint is made from.</summary>
    private readonly record struct State(
        Material? Material,
        int MaterialVersion,
        int TextureVersions,
        Texture? Picture,
        int PictureVersion,
        SKColorF Colour,
        SKSize Size,
        bool Shrinks = true);
}
