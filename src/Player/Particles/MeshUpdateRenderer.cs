using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>Draws particles as one mesh, the first 16,384 of them.</summary>
internal sealed class MeshUpdateRenderer : ParticleRenderer
{
    private readonly QuadMesh _quads = new();

    public MeshUpdateRenderer(WorldObject sceneObject, Texture texture)
        : base(sceneObject, new Material { Look = new ParticleLook("Player/Particles MeshUpdate"), MainTexture = texture }) =>
        sceneObject.Drawable = new MeshDrawable(_quads.Mesh, Material);

    public override void UpdateParticles(IReadOnlyList<Particle> particles)
    {
        var count = Math.Min(particles.Count, QuadMesh.MaxQuads);
        _quads.Reserve(count);
        Span<Vector2> corners = stackalloc Vector2[4];
        for (var i = 0; i < count; i++)
        {
            var particle = particles[i];
            var vertices = particle.Sprite.GetVertices();
            var placement = Matrix3x2.CreateScale(particle.Scale)
                * Matrix3x2.CreateRotation(particle.Rotation)
                * Matrix3x2.CreateTranslation(particle.Position);
            for (var corner = 0; corner < 4; corner++)
                corners[corner] = Vector2.Transform(vertices[corner], placement);
            _quads.Set(i, corners, particle.Sprite.GetUVs(particle.Age), (SKColor)particle.Color, particle.BlendSelector);
        }
        _quads.Show(count);
    }
}
