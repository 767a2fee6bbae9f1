using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>Makes rectangles that show a part of their texture.</summary>
public static class QuadMeshBuilder
{
    /// <summary>A rectangle with the whole texture. The pivot is the fraction of the size that lies at the origin.</summary>
    public static Mesh CreateQuad(float width, float height, Vector2 pivot) => CreateQuad(width, height, pivot, Vector2.Zero, Vector2.One);

    public static Mesh CreateQuad(float width, float height, Vector2 pivot, Vector2 uvMin, Vector2 uvMax)
    {
        var size = new Vector2(width, height);
        var min = -pivot * size;
        var max = min + size;
        var mesh = new Mesh
        {
            Positions = Corners(min, max),
            TexCoords = Corners(uvMin, uvMax),
            Indices = [0, 2, 1, 2, 3, 1],
        };
        mesh.Apply();
        return mesh;
    }

    /// <summary>Bottom left, bottom right, top left, top right.</summary>
    private static SKPoint[] Corners(Vector2 min, Vector2 max) =>
        [new(min.X, min.Y), new(max.X, min.Y), new(min.X, max.Y), new(max.X, max.Y)];
}
