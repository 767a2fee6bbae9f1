/*
 * Plays the list of effects in a sequence: each update adds to one clock, and when the entry at
 * the front is due, its emitter is handed to the simulation to run on its own.
 */
namespace Storvane.Player;

/// <summary>Starts emitters one after another, at most one in an update.</summary>
internal sealed class SequenceRuntime : EffectElement
{
    private readonly BundleData.Sequence _data;
    private float _elapsed;
    private int _next;

    public SequenceRuntime(BundleData.Sequence data)
    {
        _data = data;
        Finished = data.effects.Length == 0;
    }

    public override void Update(float dt, ParticleSimulation simulation)
    {
        if (Finished)
            return;

        _elapsed += dt;
        var entry = _data.effects[_next];
        // Both delays count from the start of the sequence, not from the previous entry: with a
        // sequence delay of 1, entry delays of 0.5 and 2 fall due at 1.5 and 3 seconds.
        if (_elapsed < _data.delay + entry.delay)
            return;

        if (entry.componentType == 2 && int.TryParse(entry.componentId, out var id) && simulation.CreateEmitter(id) is { } emitter)
        {
            emitter.Rotation = Rotation + simulation.Random.Between(entry.rotationMin, entry.rotationMax);
            simulation.Start(emitter, Position);
        }

        // Moves on even if no emitter was made, so an entry with an unusable id can't hold up the
        // rest.
        _next++;
        Finished = _next == _data.effects.Length;
    }
}
