using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>
/// Triangles with texture coordinates (v upwards) and, if wanted, colours. Fill the arrays, then call
/// <see cref="Apply"/>. All entries are drawn: a growing mesh pads its indices with 0.
/// </summary>
public sealed class Mesh : IDisposable
{
    /// <summary>
    /// The area on which the whole texture would lie when the mesh was first drawn. It stays, so that a mesh that moves doesn't change
    /// between copies of its texture.
    /// </summary>
    private float? _textureArea;

    public SKPoint[] Positions { get; set; } = [];
    public SKPoint[] TexCoords { get; set; } = [];

    /// <summary>One a vertex, multiplying the texture's; null for none.</summary>
    public SKColor[]? Colors { get; set; }

    /// <summary>Three a triangle; null when the vertices come in threes themselves.</summary>
    public ushort[]? Indices { get; set; }

    public Bounds Bounds { get; private set; }

    /// <summary>None where there is no whole triangle.</summary>
    internal SKVertices? Vertices { get; private set; }

    /// <summary>Makes the changed arrays count.</summary>
    public void Apply()
    {
        // The graphics card may draw several meshes in one go, where a triangle begun here would take the next one's corners.
        if (Indices is { } indices && indices.Length % 3 is > 0 and var spare)
            Indices = indices[..^spare];
        Vertices?.Dispose();
        Vertices = Positions.Length < 3 || Indices is { Length: < 3 }
            ? null
            : SKVertices.CreateCopy(SKVertexMode.Triangles, Positions, TexCoords, Colors, Indices);
        Bounds = Bounds.Around(MemoryMarshal.Cast<SKPoint, Vector2>(Positions));
    }

    public void Dispose() => Vertices?.Dispose();

    /// <summary>How large a pixel of the texture is in the mesh, in general.</summary>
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
