/*
 * Measures what it costs to update one emitter's particles and record them into a picture, which
 * is thrown away without being drawn. Run builds the effect from Storm's settings and Atlas's
 * single sprite, advances it until births and deaths balance, then hands one frame's work to
 * Measure. The effect lives on between timed frames, so each continues where the last one stopped.
 */
using System.Numerics;
using SkiaSharp;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.Bench;

/// <summary>A storm of 10,000 particles that all move, fade, grow and turn.</summary>
internal static class ParticleBench
{
    /// <summary>100 bursts a second of particles that live two seconds, and one more for the bursts about to be made.</summary>
    private const int BurstSize = 10_000 / 200 + 1;

    private const float Frame = 1 / 30f;

    public static void Run()
    {
        var world = new WorldObject("world");
        // The fixed seed gives repeated benchmarks the same random sequence, so that their times
        // can be compared.
        var effect = new EffectAssets(Storm(), Atlas(), Texture.White).Spawn("storm", world, new Random(1))!;
        var renderer = new Renderer();
        var camera = new Camera(Vector2.Zero, 480, 540, 960);
        using var recorder = new SKPictureRecorder();
        // 300 frames of 1/30 s make 10 s, five lifetimes of 2 s. By then the count has levelled
        // off near 100 × 2 × 51 = 10,200; without this the timing would begin with a smaller
        // storm.
        for (var i = 0; i < 300; i++)
            effect.Update(Frame);

        Measure.Milliseconds("10,000 particles: update and record", () =>
        {
            effect.Update(Frame);
            renderer.Draw(world, camera, recorder.BeginRecording(new SKRect(0, 0, 540, 960)));
            recorder.EndRecording().Dispose();
        });
    }

    /// <summary>Particles die and are replaced all the time.</summary>
    private static BundleData Storm() => new()
    {
        emitters =
        [
            new()
            {
                name = "storm",
                infinite = true,
                core = new() { type = "box", @params = new() { width = 540, height = 960 } },
                spawnFrequencyMin = 0.01f,
                spawnFrequencyMax = 0.01f,
                spawnCountMin = BurstSize,
                spawnCountMax = BurstSize,
                particleSettings = new()
                {
                    componentID = "dot",
                    durationMin = 2,
                    durationMax = 2,
                    useMotion = true,
                    distanceMax = 200,
                    distanceEase = "easeOutSine",
                    useAlpha = true,
                    fadeIn = true,
                    fadeInDurationFac = 0.2f,
                    alphaStartMin = 1,
                    alphaStartMax = 1,
                    useTint = true,
                    tintStart = 0xF4A64A,
                    tintEnd = 0x1E3352,
                    useRotation = true,
                    rotationSpeedMax = 0.1f,
                    useScale = true,
                    scaleXStartMax = 1,
                    scaleXEndMax = 2,
                    scaleYStartMax = 1,
                    scaleYEndMax = 2,
                },
            },
        ],
    };

    /// <summary>
    /// The key has to match the componentID in Storm, which names the sprite.
    /// </summary>
    private static AtlasData Atlas() => new()
    {
        frames = { ["dot"] = new() { frame = new() { w = 1, h = 1 }, spriteSourceSize = new() { w = 8, h = 8 } } },
    };
}
