/*
 * Turns the present pose of a skeleton into runs of triangles. Build rewinds the run count and
 * walks the slots in draw order: a shape is placed by its bones, tinted, cut while a clip is open,
 * and appended to the last run if that takes its style, else to a new one. A skeleton nested in a
 * slot goes through the same walk, with matrix, colours and blend mode handed down. Runs, clip
 * area and scratch buffers are reused, so a result holds only until the next Build.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Storvane.Skeletal;

/// <summary>What a skeleton looks like now, as triangles in its own space: from back to front, in as few meshes as can be.</summary>
public sealed class SkeletonMesh
{
    /// <summary>
    /// Entries from _count on are left over from earlier builds and wait to be begun again.
    /// </summary>
    private readonly List<MeshRun> _runs = [];
    private readonly ClipArea _clip = new();
    private readonly List<Vector4> _left = [];
    /// <summary>
    /// Scratch that Place overwrites on each call, so a span it returned must be used up before the
    /// next one.
    /// </summary>
    private Vector2[] _placed = new Vector2[64];
    private int _count;

    public ReadOnlySpan<MeshRun> Runs => CollectionsMarshal.AsSpan(_runs)[.._count];

    public void Build(Skeleton skeleton)
    {
        _count = 0;
        Add(skeleton, Matrix3x2.Identity, Vector4.One, Vector4.Zero, SlotBlend.Normal);
    }

    /// <param name="white">What the white of all its pictures becomes.</param>
    /// <param name="black">What their black becomes; it has no alpha.</param>
    /// <param name="otherwise">The blend mode of slots that have none: characters nested in a slot get that slot's.</param>
    private void Add(Skeleton skeleton, in Matrix3x2 place, Vector4 white, Vector4 black, SlotBlend otherwise)
    {
        // The slot after which the open clip ends, itself still cut; null while this walk clips
        // nothing.
        int? clipsUntil = null;
        foreach (var slot in skeleton.Pose.Order)
        {
            if (skeleton.ShapeOf(slot) is { } shape)
            {
                var data = skeleton.Data.Slots[slot];
                var blend = data.Blend == SlotBlend.Normal ? otherwise : data.Blend;
                // Maps the tint between the two inherited colours: 0.5 with white 1 and black 0.2
                // gives 0.5 · 0.8 + 0.2 = 0.6. Black has alpha 0, so alphas simply multiply.
                var color = new Vector4(skeleton.Pose.Values.AsSpan(data.Color, 4)) * shape.Color * (white - black) + black;
                var dark = black;
                if (data.Dark >= 0)
                    dark += new Vector4(new Vector3(skeleton.Pose.Values.AsSpan(data.Dark, 3)), 0) * (white - black);
                if (shape.ClipsUntil is { } last)
                {
                    clipsUntil = last;
                    _clip.SetOutline(Place(shape, skeleton, place));
                }
                else if (skeleton.Inner.TryGetValue(slot, out var inner) && shape.Inner is { } display)
                    Add(inner, display.Place * skeleton.World(display.Bone) * place, color, dark, blend);
                else if (shape is { Page: { } page, Triangles.Length: > 0 } && Pack(color) is var packed && packed >> 24 != 0)
                {
                    // With a dark colour both tones travel in the style, and the vertices keep
                    // only their alpha, their other bytes being set to full.
                    Tones? tones = dark == Vector4.Zero ? null : new(color.AsVector3(), dark.AsVector3());
                    Add(shape, Place(shape, skeleton, place), new(page, blend, tones),
                        tones is null ? packed : packed | 0xFFFFFF, clipsUntil is not null);
                }
            }
            // Stands outside the shape test, so that the clip also ends at a slot that shows
            // nothing.
            if (slot == clipsUntil)
                clipsUntil = null;
        }
    }

    private void Add(Shape shape, ReadOnlySpan<Vector2> placed, in MeshStyle style, uint color, bool clipped)
    {
        if (!clipped)
        {
            placed.CopyTo(RunFor(style, shape.VertexCount).Add(shape, color));
            return;
        }
        _left.Clear();
        for (var i = 0; i < shape.Triangles.Length; i += 3)
            _clip.Cut(Corner(shape, placed, i), Corner(shape, placed, i + 1), Corner(shape, placed, i + 2), _left);
        // Indices have 16 bits. Their largest number is a multiple of 3, so no triangle is split between two meshes.
        var rest = CollectionsMarshal.AsSpan(_left);
        while (rest.Length > 0)
        {
            var next = rest[..Math.Min(rest.Length, ushort.MaxValue)];
            RunFor(style, next.Length).Add(next, color);
            rest = rest[next.Length..];
        }
    }

    /// <summary>
    /// Position in x and y, texture coordinates in z and w, so that both go through the cut as one
    /// value.
    /// </summary>
    private static Vector4 Corner(Shape shape, ReadOnlySpan<Vector2> placed, int corner)
    {
        var vertex = shape.Triangles[corner];
        return new(placed[vertex], shape.TexCoords[vertex].X, shape.TexCoords[vertex].Y);
    }

    private ReadOnlySpan<Vector2> Place(Shape shape, Skeleton skeleton, in Matrix3x2 place)
    {
        if (_placed.Length < shape.VertexCount)
            _placed = new Vector2[shape.VertexCount * 2];
        var placed = _placed.AsSpan(0, shape.VertexCount);
        shape.Place(skeleton.Worlds, skeleton.Pose.Values, placed);
        if (!place.IsIdentity)
        {
            foreach (ref var point in placed)
                point = Vector2.Transform(point, place);
        }
        return placed;
    }

    /// <summary>
    /// Tries the last run alone: joining an earlier one would draw the shape behind what came in
    /// between.
    /// </summary>
    private MeshRun RunFor(in MeshStyle style, int vertices) =>
        _count > 0 && _runs[_count - 1].Takes(style, vertices) ? _runs[_count - 1] : Next(style);

    private MeshRun Next(in MeshStyle style)
    {
        if (_count == _runs.Count)
            _runs.Add(new MeshRun());
        var run = _runs[_count++];
        run.Begin(style);
        return run;
    }

    /// <summary>
    /// Alpha goes in the top byte, then red, green and blue. The added half rounds: 0.5 gives 127.5
    /// + 0.5 = 128. An alpha that rounds to 0 makes Add skip the shape.
    /// </summary>
    private static uint Pack(Vector4 color)
    {
        var bytes = Vector4.Clamp(color, Vector4.Zero, Vector4.One) * 255 + new Vector4(0.5f);
        return (uint)bytes.W << 24 | (uint)bytes.X << 16 | (uint)bytes.Y << 8 | (uint)bytes.Z;
    }
}
