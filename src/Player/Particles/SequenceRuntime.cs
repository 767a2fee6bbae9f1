namespace Storvane.Player;

/// <summary>Starts emitters one after another, at most one in an update.</summary>
internal sealed class SequenceRuntime : EffectElement
{
    private readonly BundleData.Sequence data;
    private float elapsed;
    private int next;

    public SequenceRuntime(BundleData.Sequence data)
    {
        this.data = data;
        Finished = data.effects.Length == 0;
    }

    public override void Update(float dt, ParticleSimulation simulation)
    {
        if (Finished)
            return;

        elapsed += dt;
        var entry = data.effects[next];
        if (elapsed < data.delay + entry.delay)
            return;

        if (entry.componentType == 2 && int.TryParse(entry.componentId, out var id) && simulation.CreateEmitter(id) is { } emitter)
        {
            emitter.Rotation = Rotation + simulation.Random.Between(entry.rotationMin, entry.rotationMax);
            simulation.Start(emitter, Position);
        }

        next++;
        Finished = next == data.effects.Length;
    }
}
