using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>How one bone moves a mesh point: where the point lies in the bone's space, and the weight of this bone.</summary>
internal readonly record struct Influence(int Bone, Vector2 Point, float Weight);

/// <summary>A character nested in a slot of another.</summary>
/// <param name="Family">All characters of the file, among which it is found by its name.</param>
/// <param name="Place">Its transform within the bone.</param>
/// <param name="Starts">The animation that it plays first; null for its own default.</param>
internal sealed record InnerCharacter(IReadOnlyList<SkeletonData> Family, string Name, Matrix3x2 Place, int Bone, string? Starts);

/// <summary>
/// A picture or mesh that a slot shows, ready to be posed. Pictures are meshes of two triangles. Points that follow only
/// the slot's own bone have one influence each.
/// </summary>
internal sealed class Shape
{
    public required string Name { get; init; }

    /// <summary>The atlas page it is cut from; null when there is nothing to draw.</summary>
    public AtlasPage? Page { get; init; }

    /// <summary>One for each vertex, as shares of the picture from its top left. Only for meshes that others may be linked to.</summary>
    public Vector2[] Uvs { get; init; } = [];

    /// <summary>One for each vertex, v upwards, over the whole page.</summary>
    public Vector2[] TexCoords { get; init; } = [];

    public ushort[] Triangles { get; init; } = [];

    public required Influence[] Influences { get; init; }

    /// <summary>How many influences each vertex has; null when it is one each.</summary>
    public int[]? Counts { get; init; }

    /// <summary>Multiplies the slot's colour.</summary>
    public Vector4 Color { get; init; } = Vector4.One;

    /// <summary>Place in the pose of the offsets (x and y) that animations add to the influences' points; −1 if none does.</summary>
    public int Deform { get; init; } = -1;

    /// <summary>A display that has a name but no picture.</summary>
    public static Shape Nothing(string name) => new() { Name = name, Influences = [] };

    /// <summary>For an outline that clips: the last slot that it clips.</summary>
    public int? ClipsUntil { get; init; }

    /// <summary>For a path that bones may be lined up on.</summary>
    public PathForm? Path { get; init; }

    /// <summary>For a sequence: all its pictures, this one among them, and the place in the pose of the number that shows.</summary>
    public (Shape[] Pictures, int Shown)? Sequence { get; set; }

    /// <summary>For a display that is a character of its own.</summary>
    public InnerCharacter? Inner { get; init; }

    public int VertexCount => Counts?.Length ?? Influences.Length;

    /// <summary>Fails on data that would make posing read past its arrays.</summary>
    public Shape Checked(int boneCount)
    {
        var sound = (Page is null || TexCoords.Length == VertexCount)
            && Triangles.Length % 3 == 0
            && Array.TrueForAll(Triangles, index => index < VertexCount)
            && Array.TrueForAll(Influences, influence => (uint)influence.Bone < (uint)boneCount);
        return sound ? this : throw new InvalidDataException($"the mesh '{Name}' names points or bones that don't exist");
    }

    /// <summary>The same mesh with another picture on it.</summary>
    /// <param name="deform">Its <see cref="Deform"/>: this mesh's to move along with it, or one of its own.</param>
    public Shape Showing(string name, AtlasRegion region, Vector4 color, int deform) => new()
    {
        Name = name,
        Page = region.Page,
        Uvs = Uvs,
        TexCoords = Array.ConvertAll(Uvs, region.TexCoord),
        Triangles = Triangles,
        Influences = Influences,
        Counts = Counts,
        Color = color,
        Deform = deform
    };

    /// <summary>
    /// The same shape for a skeleton with other bone indices, empty if that lacks a bone. Animations no longer move its points.
    /// </summary>
    public Shape On(int[] bones) => !Finds(bones) ? Nothing(Name) : new Shape
    {
        Name = Name,
        Page = Page,
        TexCoords = TexCoords,
        Triangles = Triangles,
        Influences = Array.ConvertAll(Influences, influence => influence with { Bone = bones[influence.Bone] }),
        Counts = Counts,
        Color = Color,
        Inner = Inner is null ? null : Inner with { Bone = bones[Inner.Bone] }
    };

    private bool Finds(int[] bones) =>
        Array.TrueForAll(Influences, influence => bones[influence.Bone] >= 0) && (Inner is null || bones[Inner.Bone] >= 0);

    /// <summary>Places the vertices in the skeleton's space.</summary>
    public void Place(ReadOnlySpan<Matrix3x2> bones, ReadOnlySpan<float> pose, Span<Vector2> vertices)
    {
        var deform = Deform < 0 ? default : pose.Slice(Deform, Influences.Length * 2);
        if (Counts is null)
        {
            for (var i = 0; i < Influences.Length; i++)
                vertices[i] = Vector2.Transform(PointAt(i, deform), bones[Influences[i].Bone]);
            return;
        }

        var next = 0;
        for (var vertex = 0; vertex < Counts.Length; vertex++)
        {
            var sum = Vector2.Zero;
            for (var end = next + Counts[vertex]; next < end; next++)
                sum += Vector2.Transform(PointAt(next, deform), bones[Influences[next].Bone]) * Influences[next].Weight;
            vertices[vertex] = sum;
        }
    }

    private Vector2 PointAt(int influence, ReadOnlySpan<float> deform) => deform.IsEmpty
        ? Influences[influence].Point
        : Influences[influence].Point + new Vector2(deform[influence * 2], deform[influence * 2 + 1]);

    /// <summary>A rectangular picture; only the part that the atlas kept is drawn.</summary>
    /// <param name="size">Of the whole picture, in bone units.</param>
    /// <param name="pivot">The point of the picture that sits on the placement's origin, as a share from the top left.</param>
    public static Shape Picture(
        string name, AtlasRegion region, Vector2 size, Vector2 pivot, in Matrix3x2 placement, int bone, Vector4 color)
    {
        var (from, to) = region.Kept;
        Vector2[] corners = [from, new(to.X, from.Y), to, new(from.X, to.Y)];
        var influences = new Influence[4];
        for (var i = 0; i < 4; i++)
        {
            var point = (corners[i] - pivot) * size * new Vector2(1, -1);
            influences[i] = new(bone, Vector2.Transform(point, placement), 1);
        }
        return new Shape
        {
            Name = name,
            Page = region.Page,
            TexCoords = Array.ConvertAll(corners, region.TexCoord),
            Triangles = [0, 1, 2, 0, 2, 3],
            Influences = influences,
            Color = color
        };
    }
}
