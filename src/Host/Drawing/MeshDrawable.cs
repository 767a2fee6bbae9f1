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
        if (Mesh.Vertices is { } vertices)
            canvas.DrawVertices(vertices, SKBlendMode.Modulate, PaintFor(Material.MainTexture ?? Texture.White, new SKSize(1, 1)));
    }

    public override void Dispose()
    {
        Mesh.Dispose();
        base.Dispose();
    }
}
