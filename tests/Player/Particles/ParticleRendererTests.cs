using System.Numerics;
using SkiaSharp;
using Storvane.Host;
using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests;

public sealed class ParticleRendererTests
{
    private static readonly SKColor Background = new(40, 40, 40);

    [Fact]
    public void LightIsAddedToWhatLiesBehindAndCoveredByWhatComesAfter()
    {
        using var texture = Texture.FromPixels(1, 1, [255, 255, 255, 255]);
        var light = Dots(blendMode: 1, tint: 0x640000);
        var cover = Dots(blendMode: 0, tint: 0x0000C8);
        var sceneObject = new WorldObject("particles");
        var renderer = new ShaderUniformRenderer(sceneObject, texture);

        renderer.UpdateParticles([light]);
        Assert.Equal(new SKColor(140, 40, 40), Draw(sceneObject).ReadPixel(10, 10));
        renderer.UpdateParticles([light, cover]);
        Assert.Equal(new SKColor(0, 0, 200), Draw(sceneObject).ReadPixel(10, 10));
        renderer.UpdateParticles([cover, light]);
        Assert.Equal(new SKColor(100, 0, 200), Draw(sceneObject).ReadPixel(10, 10));

        renderer.SetColor(new SKColorF(1, 1, 1, 0.5f), 1);
        renderer.UpdateParticles([light]);
        Assert.Equal(new SKColor(90, 40, 40), Draw(sceneObject).ReadPixel(10, 10));
        renderer.SetColor(new SKColorF(1, 1, 1), 0);
        Assert.Equal(new SKColor(70, 70, 70), Draw(sceneObject).ReadPixel(10, 10));
        renderer.UpdateParticles([]);
        Assert.Equal(Background, Draw(sceneObject).ReadPixel(10, 10));
    }

    [Fact]
    public void PointsShowWhereParticlesAreInTheirOwnColor()
    {
        var sceneObject = new WorldObject("particles");
        var renderer = new DebugPointRenderer(sceneObject);
        renderer.SetColor(new SKColorF(0, 0, 0), 0);
        renderer.UpdateParticles([Dots(blendMode: 1, tint: 0x640000)]);
        using var picture = Draw(sceneObject);
        Assert.Equal((new SKColor(100, 0, 0), Background), (picture.ReadPixel(10, 10), picture.ReadPixel(13, 10)));
    }

    [Fact]
    public void BothRenderersDrawTheSamePicture()
    {
        // The left half holds an upright picture, the right half one that is stored turned.
        using var texture = Texture.FromPixels(4, 2,
        [
            255, 0, 0, 255, 0, 255, 0, 255, 255, 255, 0, 255, 0, 0, 255, 255,
            0, 0, 255, 255, 255, 255, 255, 255, 255, 0, 0, 255, 0, 255, 255, 255,
        ]);
        texture.Filter = TextureFilter.Pixels;
        var simulation = new ParticleSimulation(
            new BundleData { emitters = [Scattered(1, "upright", 0), Scattered(2, "turned", 1)] },
            new AtlasData { frames = { ["upright"] = Frame(0, false), ["turned"] = Frame(0.5f, true) } },
            new Random(4));
        simulation.Spawn(new() { id = 1 }, default, 0);
        simulation.Spawn(new() { id = 2 }, default, 0);
        simulation.Update(0.5f);
        Assert.Equal(400, simulation.Particles.Count);

        var packed = new WorldObject();
        var meshed = new WorldObject();
        ParticleRenderer[] renderers = [new ShaderUniformRenderer(packed, texture), new MeshUpdateRenderer(meshed, texture)];
        foreach (var renderer in renderers)
        {
            renderer.SetColor(new SKColorF(1, 0.8f, 0.8f), 0.7f);
            renderer.UpdateParticles(simulation.Particles);
        }

        using var first = Draw(packed, 200);
        using var second = Draw(meshed, 200);
        Pictures.Save("particles-packed", first);
        Pictures.Save("particles-meshed", second);
        var differing = first.ReadPixels().Zip(second.ReadPixels()).Count(pair => Math.Abs(pair.First - pair.Second) > 2);
        Assert.InRange(differing, 0, 200 * 200 * 4 / 200);
        Assert.Equal([0, -0.001f, -0.002f], packed.Children.Select(batch => batch.Position.Z));
    }

    private static BundleData.Emitter Scattered(int id, string frame, int blendMode)
    {
        var emitter = ParticleSimulationTests.Emitter(id, count: 200);
        emitter.core = new() { type = "box", @params = new() { width = 180, height = 180 } };
        var settings = emitter.particleSettings;
        (settings.componentID, settings.blendMode, settings.componentParams.anchorX) = (frame, blendMode, 0);
        (settings.useRotation, settings.randomStartRotation) = (true, true);
        (settings.useScale, settings.scaleXStartMin, settings.scaleXStartMax) = (true, 0.5f, 1);
        (settings.scaleYStartMin, settings.scaleYStartMax, settings.scaleYEndMax) = (0.5f, 1.5f, 1);
        return emitter;
    }

    private static AtlasData.Frame Frame(float x, bool rotated) => new()
    {
        frame = new() { x = x, w = 0.5f, h = 1 },
        rotated = rotated,
        spriteSourceSize = new() { w = 14, h = 20 },
        pivot = new() { x = 0.5f, y = 0.5f },
    };

    private static Particle Dots(int blendMode, uint tint)
    {
        var emitter = ParticleSimulationTests.Emitter();
        var settings = emitter.particleSettings;
        (settings.blendMode, settings.useTint, settings.tintStart) = (blendMode, true, tint);
        var simulation = new ParticleSimulation(new BundleData { emitters = [emitter] }, ParticleSimulationTests.Atlas, new Random(1));
        simulation.Spawn(new() { id = 1 }, Vector2.Zero, 0);
        simulation.Update(0);
        return simulation.Particles[0];
    }

    private static RenderTarget Draw(WorldObject sceneObject, int size = 20)
    {
        var target = new RenderTarget(size, size);
        new Renderer().Draw(sceneObject, Vector2.Zero, size / 2f, target, Background);
        return target;
    }
}
