using SkiaSharp;

namespace Storvane.Host;

/// <summary>A mesh in the material's main texture.</summary>
public sealed class MeshDrawable(Mesh mesh, Material material) : Drawable(material)
{
    /// <summary>Owned: freed with the drawable.</summary>
    public Mesh Mesh { get; } = mesh;

    public override Bounds LocalBounds => Mesh.Bounds;

    public override void Draw(SKCanvas canvas)
    {
        if (Mesh.Vertices is not { } vertices)
            return;
        var texture = Material.MainTexture ?? Texture.White;
        // An effect may show its texture at any size.
        var picture = Material.Look.IsPlain
            ? texture.ImageAt(canvas.TotalMatrix.MapVector(0, Mesh.PixelSize(texture)).Length)
            : texture.Whole;
        canvas.DrawVertices(vertices, SKBlendMode.Modulate, PaintFor(picture, new SKSize(1, 1)));
    }

    public override void Dispose()
    {
        Mesh.Dispose();
        base.Dispose();
    }
}
