namespace Storvane.Player;

/// <summary>Makes particles in bursts and carries its child elements along.</summary>
internal sealed class EmitterRuntime : EffectElement
{
    private readonly BundleData.Emitter data;
    private readonly IParticleSprite? sprite;
    private readonly EmitterShape? shape;
    private readonly List<EffectElement> children = [];
    private float elapsed;
    private float nextSpawnTime;

    public EmitterRuntime(BundleData.Emitter data, IParticleSprite? sprite)
    {
        this.data = data;
        this.sprite = sprite;
        shape = EmitterShape.Create(data.core);
        Rotation = BaseRotation = data.rotation;
    }

    public override void Init(ParticleSimulation simulation)
    {
        foreach (var entry in data.childs)
        {
            if (simulation.Spawn(entry, Position, Rotation) is { } child)
                children.Add(child);
        }
    }

    public override void Update(float dt, ParticleSimulation simulation)
    {
        elapsed += dt;
        if (!data.infinite)
        {
            if (data.duration < 0.001f && !Finished)
                SpawnBurst(0, simulation);
            if (elapsed > data.duration)
            {
                Finished = true;
                return;
            }
        }

        Rotation += dt * 60 * data.autoRotation;
        SpawnDueBursts(simulation);

        foreach (var child in children)
        {
            child.Position = Position;
            if (child.AdoptsParentRotation)
                child.Rotation = child.BaseRotation + Rotation;
        }
    }

    private void SpawnDueBursts(ParticleSimulation simulation)
    {
        while (elapsed > nextSpawnTime)
        {
            SpawnBurst(elapsed - nextSpawnTime, simulation);
            var next = nextSpawnTime + simulation.Random.Between(data.spawnFrequencyMin, data.spawnFrequencyMax);
            // Without a real interval there is one burst an update.
            nextSpawnTime = next > nextSpawnTime && simulation.HasRoom ? next : elapsed;
        }
    }

    /// <summary>Makes particles that are already <paramref name="lateness"/> seconds old.</summary>
    private void SpawnBurst(float lateness, ParticleSimulation simulation)
    {
        if (sprite is null || shape is null)
            return;

        var random = simulation.Random;
        var count = data.spawnCountMin < data.spawnCountMax ? random.Next(data.spawnCountMin, data.spawnCountMax) : data.spawnCountMin;
        shape.PrepareBurst(count);
        for (var i = 0; i < count && simulation.HasRoom; i++)
        {
            var particle = new Particle(data, sprite);
            shape.PlaceParticle(this, particle, random);
            particle.Init(simulation);
            particle.Update(lateness, simulation);
            simulation.Add(particle);
        }
    }
}
