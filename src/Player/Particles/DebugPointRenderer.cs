using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>Draws each particle as a point of its colour, to look at an effect's motion alone.</summary>
internal sealed class DebugPointRenderer : ParticleRenderer
{
    private static readonly Vector2[] Corners = [new(-1.5f, 1.5f), new(1.5f, 1.5f), new(1.5f, -1.5f), new(-1.5f, -1.5f)];

    private readonly QuadMesh _quads = new();

    public DebugPointRenderer(WorldObject sceneObject) : base(sceneObject, new Material()) =>
        sceneObject.Drawable = new MeshDrawable(_quads.Mesh, Material);

    public override void UpdateParticles(IReadOnlyList<Particle> particles)
    {
        var count = Math.Min(particles.Count, QuadMesh.MaxQuads);
        _quads.Reserve(count);
        Span<Vector2> corners = stackalloc Vector2[4];
        for (var i = 0; i < count; i++)
        {
            for (var corner = 0; corner < 4; corner++)
                corners[corner] = particles[i].Position + Corners[corner];
            _quads.Set(i, corners, Corners, (SKColor)particles[i].Color, blendSelector: 1);
        }
        _quads.Show(count);
    }

    /// <summary>Points keep their own colours.</summary>
    public override void SetColor(SKColorF color, float saturation)
    {
    }
}
