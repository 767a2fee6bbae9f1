using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>
/// Triangles with texture coordinates (v upwards) and, if wanted, colours. Fill the arrays, then call
/// <see cref="Apply"/>. All indices are drawn, so spare ones must be 0.
/// </summary>
public sealed class Mesh : IDisposable
{
    /// <summary>
    /// The area that the whole texture would cover, measured when the mesh is first drawn. It is kept, so that a moving mesh doesn't
    /// switch between the whole picture and its smaller copy.
    /// </summary>
    private float? _textureArea;

    public SKPoint[] Positions { get; set; } = [];
    public SKPoint[] TexCoords { get; set; } = [];

    /// <summary>One for each vertex, which multiplies the texture's colour; null for none.</summary>
    public SKColor[]? Colors { get; set; }

    /// <summary>Three for each triangle; null when each three vertices in a row are one.</summary>
    public ushort[]? Indices { get; set; }

    public Bounds Bounds { get; private set; }

    /// <summary>Null when there isn't even one triangle.</summary>
    internal SKVertices? Vertices { get; private set; }

    /// <summary>Prepares the arrays for drawing. Call it after each change.</summary>
    public void Apply()
    {
        // Several meshes may be drawn in one batch, where an incomplete triangle would take its other corners from the next mesh.
        if (Indices is { } indices && indices.Length % 3 is > 0 and var spare)
            Indices = indices[..^spare];
        Vertices?.Dispose();
        Vertices = Positions.Length < 3 || Indices is { Length: < 3 }
            ? null
            : SKVertices.CreateCopy(SKVertexMode.Triangles, Positions, TexCoords, Colors, Indices);
        Bounds = Bounds.Around(MemoryMarshal.Cast<SKPoint, Vector2>(Positions));
    }

    public void Dispose() => Vertices?.Dispose();

    /// <summary>The average size of the texture's pixels on the mesh.</summary>
    internal float PixelSize(Texture texture) =>
        MathF.Sqrt((_textureArea ??= AreaOf(Positions) / AreaOf(TexCoords)) / ((float)texture.Width * texture.Height));

    private float AreaOf(SKPoint[] corners)
    {
        var sum = 0f;
        for (var i = 0; i + 2 < (Indices?.Length ?? corners.Length); i += 3)
        {
            var (a, b, c) = Indices is null
                ? (corners[i], corners[i + 1], corners[i + 2])
                : (corners[Indices[i]], corners[Indices[i + 1]], corners[Indices[i + 2]]);
            sum += MathF.Abs((b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X));
        }
        return sum;
    }
}
