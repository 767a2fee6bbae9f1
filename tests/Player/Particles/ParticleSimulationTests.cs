using System.Numerics;
using Xunit;

namespace Storvane.Player.Tests;

public sealed class ParticleSimulationTests
{
    private const float Tolerance = 1e-4f;

    [Fact]
    public void LateBurstsAreMadeUpFor()
    {
        var simulation = Start(Emitter(infinite: true, interval: 0.1f));
        simulation.Update(0.25f);

        // Each particle has aged since it was due, and once more by the update itself.
        Assert.Equal([0.5f, 0.4f, 0.3f], simulation.Particles.Select(particle => MathF.Round(particle.Age, 3)));
        simulation.Update(0.25f);
        Assert.Equal(5, simulation.Particles.Count);
    }

    [Fact]
    public void AnEmitterEndsWithItsDurationButItsParticlesLiveOn()
    {
        // Time stands still in the first frames after a jump.
        var single = Start(Emitter(duration: 0));
        single.Update(0);
        single.Update(0);
        single.Update(0.03f);
        Assert.Empty(single.Elements);
        Assert.Single(single.Particles);

        var finite = Start(Emitter(duration: 1, interval: 0.05f));
        for (var i = 0; i < 3; i++)
            finite.Update(0.3f);
        var before = finite.Particles.Count;
        finite.Update(0.3f);
        Assert.Empty(finite.Elements);
        Assert.Equal(before, finite.Particles.Count);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(-1)]
    [InlineData(1e-30f)]
    public void AnIntervalOfNothingDoesntHang(float interval)
    {
        var simulation = Start(Emitter(infinite: true, interval: interval));
        for (var i = 1; i <= 3; i++)
        {
            simulation.Update(0.03f);
            if (interval <= 0)
                Assert.Equal(i, simulation.Particles.Count);
        }
        Assert.InRange(simulation.Particles.Count, 3, ParticleSimulation.MaxAlive);
    }

    [Fact]
    public void AnEmitterThatSpawnsItselfCannotHangTheStory()
    {
        var nested = Emitter();
        nested.childs = [new() { id = 1 }, new() { id = 1 }];
        Start(nested).Update(0.03f);

        var chained = Emitter(count: int.MaxValue);
        chained.particleSettings.useSpawns = true;
        chained.particleSettings.spawn.onStart = [new() { id = 1 }];
        chained.infinite = true;
        var simulation = Start(chained);
        for (var i = 0; i < 5; i++)
            simulation.Update(0.03f);
        Assert.Equal((ParticleSimulation.MaxAlive, ParticleSimulation.MaxAlive), (simulation.Particles.Count, simulation.Elements.Count));
    }

    [Fact]
    public void ChildrenStartAndStayWithTheirEmitter()
    {
        var parent = Emitter(id: 1, infinite: true, interval: 1);
        parent.autoRotation = 0.05f;
        parent.childs = [new() { id = 2, adoptRotation = true }];
        var child = Emitter(id: 2, infinite: true, interval: 100);
        child.rotation = 1;
        var simulation = new ParticleSimulation(new BundleData { emitters = [parent, child] }, Atlas, new Random(1));

        simulation.Spawn(new() { id = 1 }, new Vector2(30, 40), 0);
        simulation.Update(1 / 30f);

        Assert.All(simulation.Particles, particle => Assert.Equal(new Vector2(30, 40), particle.Position));
        Assert.Equal(2, simulation.Particles.Count);
        Assert.Equal(1.1f, simulation.Elements[0].Rotation, Tolerance);
    }

    [Fact]
    public void ASequenceFiresOneEntryAnUpdate()
    {
        var bundle = new BundleData
        {
            emitters = [Emitter(id: 12, infinite: true, interval: 100)],
            sequences =
            [
                new()
                {
                    id = 1,
                    delay = 0.5f,
                    effects =
                    [
                        new() { componentType = 2, componentId = "12", delay = 0.5f, rotationMin = 0.25f, rotationMax = 0.25f },
                        new() { componentType = 0, componentId = "12" },
                        new() { componentType = 2, componentId = "12" },
                    ],
                },
            ],
        };
        var simulation = new ParticleSimulation(bundle, Atlas, new Random(1));
        simulation.Spawn(new() { type = 1, id = 1, adoptRotation = true }, new Vector2(5, 6), 0.5f);

        int Emitters() => simulation.Elements.OfType<EmitterRuntime>().Count();
        simulation.Update(0.75f);
        Assert.Equal(0, Emitters());
        simulation.Update(10);
        var emitter = simulation.Elements.OfType<EmitterRuntime>().Single();
        Assert.Equal((new Vector2(5, 6), 0.75f), (emitter.Position, emitter.Rotation));
        simulation.Update(0);
        Assert.Equal(1, Emitters());
        simulation.Update(0);
        Assert.Equal(2, Emitters());
        Assert.Equal(2, simulation.Elements.Count);
    }

    [Theory]
    [InlineData("box", 0, false, 8, 12, -1, 1)]
    [InlineData("box", MathF.PI / 2, false, 9, 11, -2, 2)]
    [InlineData("circle", 0, false, 7, 13, -3, 3)]
    [InlineData("ring", 0, true, 13, 13, 0, 0)]
    public void ShapesPlaceParticlesAroundTheEmitter(
        string shape, float rotation, bool radial, float left, float right, float bottom, float top)
    {
        var emitter = Emitter(count: 200);
        emitter.rotation = rotation;
        emitter.core = new() { type = shape, @params = new() { width = 4, height = 2, radius = 3, radial = radial } };
        var simulation = new ParticleSimulation(new BundleData { emitters = [emitter] }, Atlas, new Random(1));
        simulation.Spawn(new() { id = 1 }, new Vector2(10, 0), 0);
        simulation.Update(0.03f);

        Assert.All(simulation.Particles, particle =>
        {
            Assert.InRange(particle.Position.X, left - Tolerance, right + Tolerance);
            Assert.InRange(particle.Position.Y, bottom - Tolerance, top + Tolerance);
            Assert.Equal(rotation, particle.Rotation);
        });
    }

    [Theory]
    [InlineData(MathF.Tau, 4, new[] { 0f, 90, 180, 270 })]
    [InlineData(MathF.PI, 3, new[] { -90f, 0, 90 })]
    [InlineData(MathF.PI, 1, new[] { -90f })]
    public void AnEvenRingSpreadsABurstOverItsArc(float angle, int count, float[] degrees)
    {
        var emitter = Emitter(count: count);
        emitter.core = new() { type = "ring", @params = new() { radius = 1, angle = angle, uniform = true, radial = true } };
        var simulation = Start(emitter);
        simulation.Update(0.03f);

        Assert.Equal(count, simulation.Particles.Count);
        foreach (var (particle, expected) in simulation.Particles.Zip(degrees))
        {
            var (sin, cos) = MathF.SinCos(expected * MathF.PI / 180);
            Assert.True(Vector2.Distance(new(cos, sin), particle.Position) < Tolerance);
            Assert.Equal(cos, MathF.Cos(particle.Rotation), Tolerance);
        }
    }

    [Fact]
    public void AParticleTravelsFadesAndGrowsOverItsLife()
    {
        var emitter = Emitter();
        var settings = emitter.particleSettings;
        settings.useMotion = settings.useAlpha = settings.useScale = settings.useTint = true;
        (settings.distanceMin, settings.distanceMax) = (100, 100);
        (settings.fadeIn, settings.fadeInDurationFac) = (true, 0.5f);
        (settings.alphaStartMin, settings.alphaStartMax) = (0.8f, 0.8f);
        (settings.uniformScale, settings.scaleStartMin, settings.scaleStartMax) = (true, 1, 1);
        (settings.scaleEndMin, settings.scaleEndMax) = (3, 3);
        (settings.tintStart, settings.tintEnd) = (0xFF0000, 0x0000FF);
        var simulation = Start(emitter);

        simulation.Update(1);
        var particle = simulation.Particles.Single();
        Assert.Equal(0.8f * (1 - MathF.Cos(MathF.PI / 4)), particle.Color.Alpha, Tolerance);
        simulation.Update(2);
        Assert.Equal(64 * 0.75f, particle.Position.X, Tolerance);
        Assert.Equal(0.4f, particle.Color.Alpha, Tolerance);
        Assert.Equal((0.25f, 0.75f), (particle.Color.Red, particle.Color.Blue));
        Assert.Equal(new Vector2(2.5f), particle.Scale);
        simulation.Update(1);
        Assert.Single(simulation.Particles);
        simulation.Update(0.01f);
        Assert.Empty(simulation.Particles);
    }

    [Fact]
    public void AFallingParticleBouncesOnItsFloor()
    {
        var emitter = Emitter();
        (emitter.useGravity, emitter.gravity, emitter.useFloor, emitter.floorY) = (true, 1, true, 10);
        emitter.rotation = MathF.PI / 2;
        var settings = emitter.particleSettings;
        (settings.useMotion, settings.moveSpeedMin, settings.moveSpeedMax) = (true, 6, 6);
        (settings.bounceFacMin, settings.bounceFacMax) = (0.5f, 0.5f);
        settings.align = true;
        var simulation = Start(emitter);

        const float frame = 0.0166666f;
        simulation.Update(frame);
        var particle = simulation.Particles.Single();
        Assert.Equal(6, particle.Position.Y, Tolerance);
        simulation.Update(frame);
        Assert.Equal(10, particle.Position.Y);
        simulation.Update(frame);
        Assert.Equal(10 - 4, particle.Position.Y, Tolerance);
        Assert.Equal(-MathF.PI / 2, particle.Rotation, Tolerance);
    }

    [Fact]
    public void EventsOfALifeSpawnWhereTheParticleIs()
    {
        var rocket = Emitter(id: 1);
        var settings = rocket.particleSettings;
        (settings.useMotion, settings.distanceMin, settings.distanceMax) = (true, 100, 100);
        (settings.useSpawns, settings.useChilds) = (true, true);
        settings.spawn.onHalfway = [new() { id = 2 }];
        settings.spawn.onComplete = [new() { id = 3 }];
        settings.childs = [new() { id = 4 }];
        var bundle = new BundleData { emitters = [rocket, Named(2), Named(3), Named(4)] };
        var simulation = new ParticleSimulation(bundle, Atlas, new Random(1));
        simulation.Spawn(new() { id = 1 }, default, 0);

        simulation.Update(0.5f);
        var trail = Assert.Single(simulation.Elements);
        simulation.Update(0.5f);
        Assert.Equal(2, simulation.Elements.Count);
        Assert.All(simulation.Elements, element => Assert.Equal(16, element.Position.X, Tolerance));
        simulation.Update(3.5f);
        Assert.DoesNotContain(trail, simulation.Elements);
        Assert.Equal(2, simulation.Elements.Count);

        static BundleData.Emitter Named(int id) => Emitter(id: id, infinite: true, interval: 100, count: 0);
    }

    [Fact]
    public void WhatEndsWithinItsFirstStepLeavesNothing()
    {
        var spark = Emitter(infinite: true);
        var settings = spark.particleSettings;
        (settings.durationMin, settings.durationMax) = (0.1f, 0.1f);
        (settings.useChilds, settings.childs) = (true, [new() { id = 2 }]);
        var simulation = new ParticleSimulation(new BundleData { emitters = [spark, Emitter(id: 2)] }, Atlas, new Random(1));
        simulation.Spawn(new() { id = 1 }, default, 0);

        simulation.Update(0.5f);
        Assert.Empty(simulation.Particles);
    }

    internal static AtlasData Atlas { get; } = new()
    {
        frames =
        {
            ["dot"] = new()
            {
                frame = new() { w = 1, h = 1 },
                spriteSourceSize = new() { w = 10, h = 10 },
                pivot = new() { x = 0.5f, y = 0.5f },
            },
        },
    };

    /// <summary>An emitter of dots that stay at its place for four seconds.</summary>
    internal static BundleData.Emitter Emitter(
        int id = 1, int count = 1, bool infinite = false, float duration = 0, float interval = 1) => new()
    {
        id = id,
        core = new() { type = "circle" },
        infinite = infinite,
        duration = duration,
        spawnFrequencyMin = interval,
        spawnFrequencyMax = interval,
        spawnCountMin = count,
        spawnCountMax = count,
        particleSettings = new()
        {
            componentID = "dot",
            componentParams = new() { anchorX = 0.5f, anchorY = 0.5f },
            durationMin = 4,
            durationMax = 4,
        },
    };

    private static ParticleSimulation Start(BundleData.Emitter emitter)
    {
        var simulation = new ParticleSimulation(new BundleData { emitters = [emitter] }, Atlas, new Random(1));
        simulation.Spawn(new() { id = emitter.id }, default, 0);
        return simulation;
    }
}
