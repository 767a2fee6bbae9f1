using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>A mesh of coloured quads that is filled anew every frame and only ever grows.</summary>
internal sealed class QuadMesh
{
    /// <summary>More corners than this can't be numbered with 16 bits.</summary>
    public const int MaxQuads = 65536 / 4;

    /// <summary>Added to u where a particle adds light; a vertex has no other place to say so.</summary>
    private const float AddsLight = 2;

    private static readonly int[] Triangles = [0, 1, 2, 2, 3, 0];

    private int _shown;

    public Mesh Mesh { get; } = new() { Colors = [], Indices = [] };

    /// <summary>Makes room for quads. If the mesh has to grow for that, all of them must be set again.</summary>
    public void Reserve(int quads)
    {
        if (Mesh.Positions.Length >= 4 * quads)
            return;

        Mesh.Positions = new SKPoint[4 * quads];
        Mesh.TexCoords = new SKPoint[4 * quads];
        Mesh.Colors = new SKColor[4 * quads];
        Mesh.Indices = new ushort[6 * quads];
        _shown = 0;
    }

    /// <summary>Corners and texture coordinates go clockwise from the top left.</summary>
    public void Set(int quad, ReadOnlySpan<Vector2> corners, ReadOnlySpan<Vector2> uvs, SKColor color, float blendSelector)
    {
        var shift = blendSelector == 0 ? AddsLight : 0;
        for (var i = 0; i < 4; i++)
        {
            Mesh.Positions[4 * quad + i] = new SKPoint(corners[i].X, corners[i].Y);
            Mesh.TexCoords[4 * quad + i] = new SKPoint(uvs[i].X + shift, uvs[i].Y);
            Mesh.Colors![4 * quad + i] = color;
        }
    }

    /// <summary>Shows the first quads and leaves out what an earlier frame left behind them.</summary>
    public void Show(int quads)
    {
        for (; _shown < quads; _shown++)
        {
            for (var i = 0; i < 6; i++)
                Mesh.Indices![6 * _shown + i] = (ushort)(4 * _shown + Triangles[i]);
        }

        Mesh.Indices.AsSpan(6 * quads).Clear();
        _shown = quads;
        Mesh.Apply();
    }
}
