/*
 * Turns each pose of a skeleton into drawable meshes in the world. Show has the SkeletonMesh split
 * the pose into runs, and Fill copies each run into the child object of the same index, with the
 * material for its page and blend. Children and their buffers are kept from pose to pose, so
 * arrays are allocated only when a run outgrows what its child has.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;
using Storvane.Host;
using Storvane.Skeletal;

namespace Storvane.Player;

/// <summary>Shows a skeleton in the world: below one object, an object for each mesh that it takes.</summary>
internal sealed class SkeletonView(string? name, WorldObject parent, PageMaterials materials)
{
    private readonly SkeletonMesh _mesh = new();

    public WorldObject Object { get; } = new(name, parent);

    /// <summary>The box around all that is shown, in world units.</summary>
    public Bounds? Bounds
    {
        get
        {
            Bounds? all = null;
            foreach (var child in Object.Children.Where(child => child.Active))
                all = all?.Union(child.WorldBounds) ?? child.WorldBounds;
            return all;
        }
    }

    /// <summary>Takes over the skeleton's present pose.</summary>
    public void Show(Skeleton skeleton)
    {
        _mesh.Build(skeleton);
        var runs = _mesh.Runs;
        for (var i = 0; i < runs.Length; i++)
            Fill(i < Object.Children.Count ? Object.Children[i] : new WorldObject("mesh", Object), runs[i]);
        // Surplus children are hidden, not destroyed: with 3 runs after 5, children 3 and 4 wait
        // inactive, and Bounds passes over them.
        for (var i = runs.Length; i < Object.Children.Count; i++)
            Object.Children[i].Active = false;
    }

    private void Fill(WorldObject place, MeshRun run)
    {
        var material = materials.For(run.Style.Page, run.Style.Blend);
        if (place.Drawable is not MeshDrawable drawable)
            place.Drawable = drawable = new MeshDrawable(new Mesh(), material);
        // The next pose can give this child a run of another page or blend, so material and tones
        // are set each time.
        drawable.Material = material;
        drawable.Tones = run.Style.Tones is { } tones ? (tones.White, tones.Black) : null;
        place.Active = true;

        var target = drawable.Mesh;
        if (target.Positions.Length < run.VertexCount)
        {
            // A quarter more than needed: 100 vertices get room for 125, so small growth needs no
            // new arrays.
            var room = run.VertexCount + run.VertexCount / 4;
            (target.Positions, target.TexCoords, target.Colors) = (new SKPoint[room], new SKPoint[room], new SKColor[room]);
        }
        if (target.Indices is null || target.Indices.Length < run.IndexCount)
            target.Indices = new ushort[run.IndexCount + run.IndexCount / 4];

        // SKPoint and Vector2 are both two floats, so the cast copies without converting.
        run.Positions.CopyTo(MemoryMarshal.Cast<SKPoint, Vector2>(target.Positions.AsSpan()));
        run.TexCoords.CopyTo(MemoryMarshal.Cast<SKPoint, Vector2>(target.TexCoords.AsSpan()));
        run.Colors.CopyTo(MemoryMarshal.Cast<SKColor, uint>(target.Colors.AsSpan()));
        run.Indices.CopyTo(target.Indices);
        // What is left over repeats the first point, where it neither shows nor widens the box.
        target.Positions.AsSpan(run.VertexCount).Fill(target.Positions[0]);
        // Zeroed indices make triangles with all corners at vertex 0, which cover no area.
        target.Indices.AsSpan(run.IndexCount).Clear();
        target.Apply();
    }
}
