using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>The colours that white and black pixels of a picture get; all others are blended between them.</summary>
public readonly record struct Tones(Vector3 White, Vector3 Black);

/// <summary>What slots must have in common to be drawn as one mesh.</summary>
/// <param name="Tones">Only for slots that change black, too; their vertices then carry only alpha.</param>
public readonly record struct MeshStyle(AtlasPage Page, SlotBlend Blend, Tones? Tones);

/// <summary>Neighbouring slots of one style, as one mesh. Only the first entries of the arrays count.</summary>
public sealed class MeshRun
{
    private Vector2[] _positions = new Vector2[64];
    private Vector2[] _texCoords = new Vector2[64];
    private uint[] _colors = new uint[64];
    private ushort[] _indices = new ushort[128];

    public MeshStyle Style { get; private set; }

    public int VertexCount { get; private set; }
    public int IndexCount { get; private set; }

    public ReadOnlySpan<Vector2> Positions => _positions.AsSpan(0, VertexCount);

    /// <summary>v upwards, over the whole page.</summary>
    public ReadOnlySpan<Vector2> TexCoords => _texCoords.AsSpan(0, VertexCount);

    /// <summary>Alpha, red, green, blue from the highest byte down.</summary>
    public ReadOnlySpan<uint> Colors => _colors.AsSpan(0, VertexCount);

    /// <summary>Three a triangle.</summary>
    public ReadOnlySpan<ushort> Indices => _indices.AsSpan(0, IndexCount);

    internal void Begin(in MeshStyle style)
    {
        Style = style;
        VertexCount = IndexCount = 0;
    }

    internal bool Takes(in MeshStyle style, int vertices) => style == Style && VertexCount + vertices <= ushort.MaxValue;

    /// <summary>Adds a shape's triangles and returns the positions of its vertices, for the caller to fill in.</summary>
    internal Span<Vector2> Add(Shape shape, uint color)
    {
        var (first, count) = (VertexCount, shape.VertexCount);
        VertexCount += count;
        Grow(ref _positions, VertexCount);
        Grow(ref _texCoords, VertexCount);
        Grow(ref _colors, VertexCount);
        Grow(ref _indices, IndexCount + shape.Triangles.Length);
        shape.TexCoords.CopyTo(_texCoords, first);
        _colors.AsSpan(first, count).Fill(color);
        Shift(shape.Triangles, (ushort)first, _indices.AsSpan(IndexCount));
        IndexCount += shape.Triangles.Length;
        return _positions.AsSpan(first, count);
    }

    /// <summary>Adds to several indices at a time, because characters have more indices than anything else.</summary>
    private static void Shift(ushort[] indices, ushort by, Span<ushort> shifted)
    {
        var i = 0;
        for (; i <= indices.Length - Vector<ushort>.Count; i += Vector<ushort>.Count)
            (new Vector<ushort>(indices, i) + new Vector<ushort>(by)).CopyTo(shifted[i..]);
        for (; i < indices.Length; i++)
            shifted[i] = (ushort)(indices[i] + by);
    }

    /// <summary>Adds triangles whose corners carry their texture coordinate in z and w.</summary>
    internal void Add(ReadOnlySpan<Vector4> corners, uint color)
    {
        Grow(ref _positions, VertexCount + corners.Length);
        Grow(ref _texCoords, VertexCount + corners.Length);
        Grow(ref _colors, VertexCount + corners.Length);
        Grow(ref _indices, IndexCount + corners.Length);
        foreach (var corner in corners)
        {
            _positions[VertexCount] = new(corner.X, corner.Y);
            _texCoords[VertexCount] = new(corner.Z, corner.W);
            _colors[VertexCount] = color;
            _indices[IndexCount++] = (ushort)VertexCount++;
        }
    }

    private static void Grow<T>(ref T[] array, int count)
    {
        if (array.Length < count)
            Array.Resize(ref array, Math.Max(count, array.Length * 2));
    }
}
