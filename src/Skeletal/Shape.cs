using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>One pull of a bone on a mesh point: where the point lies in the bone's space, and how much that counts.</summary>
internal readonly record struct Influence(int Bone, Vector2 Point, float Weight);

/// <summary>A character that stands in a slot of another.</summary>
/// <param name="Family">Among these it is found by its name.</param>
/// <param name="Place">Where it stands, seen from the bone.</param>
/// <param name="Starts">What it plays first; none for what it plays by itself.</param>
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

    /// <summary>A vertex each, as shares of the picture from its top left; kept by meshes whose form others may take.</summary>
    public Vector2[] Uvs { get; init; } = [];

    /// <summary>A vertex each, v upwards, over the whole page.</summary>
    public Vector2[] TexCoords { get; init; } = [];

    public ushort[] Triangles { get; init; } = [];

    public required Influence[] Influences { get; init; }

    /// <summary>How many influences each vertex has; null when it is one each.</summary>
    public int[]? Counts { get; init; }

    /// <summary>Multiplies the slot's colour.</summary>
    public Vector4 Color { get; init; } = Vector4.One;

    /// <summary>Place in the pose of the amounts added to the influences' points, x and y each; −1 for a stiff shape.</summary>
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
    /// <param name="deform">Its own <see cref="Deform"/>, or this one's to move as it does.</param>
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
    /// The same shape on a skeleton that counts its bones otherwise; nothing if it lacks one. Its points no longer move by themselves.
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
