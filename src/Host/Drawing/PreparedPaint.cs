/*
 * Keeps one paint per owner and compares a snapshot of its inputs on each request; only a
 * differing snapshot resets the paint and has the material's look fill it again.
 */
using SkiaSharp;

namespace Storvane.Host;

/// <summary>A paint made from a material, renewed only when material, picture, colour or size have changed.</summary>
internal sealed class PreparedPaint : IDisposable
{
    private readonly SKPaint _paint = new();
    /// <summary>
    /// Starts with a null material, so the first request always fills the paint.
    /// </summary>
    private State _made;

    /// <summary>
    /// The paint stays owned here and is handed out again, so callers clone it before altering it,
    /// as MeshDrawable does for its tones.
    /// </summary>
    public SKPaint For(Material material, SeenTexture picture, SKColorF color, SKSize size)
    {
        if (IsNew(material, picture, color, size))
            material.Look.Prepare(_paint, material, picture, color, size.IsEmpty ? new SKSize(1, 1) : size);
        return _paint;
    }

    /// <summary>The picture alone, without any colour.</summary>
    public SKPaint For(Material material, SeenTexture picture)
    {
        if (IsNew(material, picture, default, default))
            material.Look.PrepareUntinted(_paint, material, picture);
        return _paint;
    }

    public void Dispose()
    {
        _paint.Shader = null;
        _paint.ColorFilter = null;
        _paint.Dispose();
    }

    private bool IsNew(Material material, SeenTexture picture, SKColorF color, SKSize size)
    {
        // Material.Version leaves out colour changes, so the colour is compared itself. The
        // picture's version counts separately because it needn't be among the material's textures.
        var wanted = new State(material, material.Version, material.TextureVersions, picture, picture.Texture.Version, color, size);
        if (wanted == _made)
            return false;
        _made = wanted;
        // PrepareUntinted sets no colour filter when saturation is 1, so an earlier tint would
        // otherwise remain.
        _paint.Reset();
        return true;
    }

    /// <summary>Everything that a paint is made from.</summary>
    private readonly record struct State(
        Material? Material,
        int MaterialVersion,
        int TextureVersions,
        SeenTexture Picture,
        int PictureVersion,
        SKColorF Color,
        SKSize Size);
}
