using System.Numerics;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>A mesh in the material's main texture.</summary>
public sealed class MeshDrawable(Mesh mesh, Material material) : Drawable(material)
{
    /// <summary>Owned: freed with the drawable.</summary>
    public Mesh Mesh { get; } = mesh;

    public override Bounds LocalBounds => Mesh.Bounds;

    /// <summary>The colours that replace the texture's white and black, before the material's tint; null keeps them.</summary>
    public (Vector3 White, Vector3 Black)? Tones { get; set; }

    public override void Draw(SKCanvas canvas)
    {
        if (Mesh.Vertices is not { } vertices)
            return;
        var texture = Material.MainTexture ?? Texture.White;
        // An effect may enlarge its texture, and so needs the whole picture.
        var picture = Material.Look.IsPlain
            ? texture.ImageAt(canvas.TotalMatrix.MapVector(0, Mesh.PixelSize(texture)).Length)
            : texture.Whole;
        var paint = PaintFor(picture, new SKSize(1, 1));
        if (Tones is not { } tones)
        {
            canvas.DrawVertices(vertices, SKBlendMode.Modulate, paint);
            return;
        }
        using var toning = Toning(tones.White - tones.Black, tones.Black);
        using var both = paint.ColorFilter is { } tint ? SKColorFilter.CreateCompose(tint, toning) : null;
        using var toned = paint.Clone();
        toned.ColorFilter = both ?? toning;
        canvas.DrawVertices(vertices, SKBlendMode.Modulate, toned);
    }

    private static SKColorFilter Toning(Vector3 factor, Vector3 offset) => SKColorFilter.CreateColorMatrix(
    [
        factor.X, 0, 0, 0, offset.X,
        0, factor.Y, 0, 0, offset.Y,
        0, 0, factor.Z, 0, offset.Z,
        0, 0, 0, 1, 0
    ]);

    public override void Dispose()
    {
        Mesh.Dispose();
        base.Dispose();
    }
}
