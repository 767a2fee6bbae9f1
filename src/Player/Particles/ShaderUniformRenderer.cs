/*
 * Splits the particles of an effect into batches, each with a mesh and a world object of its own
 * below the effect's object. All batches share one set of buffers, so a batch must be expanded
 * into its mesh before the next one is packed. Batches are made when first needed and kept for
 * later frames.
 */
using System.Numerics;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>Draws particles in batches of packed arrays, each batch a little nearer than the one before.</summary>
internal sealed class ShaderUniformRenderer(WorldObject sceneObject, Texture texture) : ParticleRenderer(
    sceneObject, new Material { Look = new ParticleLook("Player/Particles ShaderUniform"), MainTexture = texture })
{
    public const int BatchCapacity = 170;

    private const float BatchDepth = 0.001f;

    private readonly ParticleBuffers _buffers = new(BatchCapacity);
    private readonly List<(WorldObject Place, QuadMesh Quads)> _batches = [];

    public override void UpdateParticles(IReadOnlyList<Particle> particles)
    {
        var used = 0;
        // With 400 particles the batches hold 170, 170 and 60; without particles the loop is
        // skipped and all batches are hidden below.
        for (var first = 0; first < particles.Count; first += BatchCapacity)
        {
            var count = Math.Min(BatchCapacity, particles.Count - first);
            for (var slot = 0; slot < count; slot++)
                _buffers.Pack(slot, particles[first + slot]);
            Draw(used++, count);
        }

        // Spare batches would otherwise go on showing particles of an earlier frame.
        for (; used < _batches.Count; used++)
            _batches[used].Place.Active = false;
    }

    private void Draw(int batch, int count)
    {
        // Batches are drawn in order from 0, so the index is at most one past the end and adding a
        // single batch is enough.
        if (batch == _batches.Count)
            AddBatch();
        var (place, quads) = _batches[batch];
        place.Active = true;
        _buffers.Expand(count, quads);
    }

    private void AddBatch()
    {
        var quads = new QuadMesh();
        quads.Reserve(BatchCapacity);
        // The count is read before this batch joins the list, so the first lies at depth 0 and the
        // third at -0.002.
        var place = new WorldObject("batch", SceneObject)
        {
            Position = new Vector3(0, 0, -BatchDepth * _batches.Count),
            Drawable = new MeshDrawable(quads.Mesh, Material),
        };
        _batches.Add((place, quads));
    }
}
