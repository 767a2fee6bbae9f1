using System.Numerics;

namespace Storvane.Skeletal;

/// <summary>What a skeleton looks like now, as triangles in its own space: from back to front, in as few meshes as can be.</summary>
public sealed class SkeletonMesh
{
    private readonly List<MeshRun> _runs = [];
    private int _count;

    public ReadOnlySpan<MeshRun> Runs => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(_runs)[.._count];

    public void Build(Skeleton skeleton)
    {
        _count = 0;
        MeshRun? run = null;
        foreach (var slot in skeleton.Pose.Order)
        {
            if (skeleton.ShapeOf(slot) is not { Page: { } page } shape)
                continue;
            var data = skeleton.Data.Slots[slot];
            var color = Pack(new Vector4(skeleton.Pose.Values.AsSpan(data.Color, 4)) * shape.Color);
            if (color >> 24 == 0)
                continue;
            if (run?.Takes(page, data.Blend, shape.VertexCount) != true)
                run = Next(page, data.Blend);
            shape.Place(skeleton.Worlds, skeleton.Pose.Values, run.Add(shape, color));
        }
    }

    private MeshRun Next(AtlasPage page, SlotBlend blend)
    {
        if (_count == _runs.Count)
            _runs.Add(new MeshRun());
        var run = _runs[_count++];
        run.Begin(page, blend);
        return run;
    }

    private static uint Pack(Vector4 color)
    {
        var bytes = Vector4.Clamp(color, Vector4.Zero, Vector4.One) * 255 + new Vector4(.5f);
        return (uint)bytes.W << 24 | (uint)bytes.X << 16 | (uint)bytes.Y << 8 | (uint)bytes.Z;
    }
}
