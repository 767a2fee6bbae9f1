using System.Numerics;
using SkiaSharp;
using Storvane.Host;
using Storvane.Player;
using Storvane.Studio;
using Storvane.Tests;
using Xunit;

namespace Storvane.Samples.Story.Tests;

public sealed class EffectTests
{
    private const int Width = 1080, Height = 1920;

    [Fact]
    public void EveryEffectShowsOnItsScene()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        var before = ResourceProvider.Current;
        try
        {
            foreach (var effect in StoryEffect.Assets)
                effect.Write(folder);
            ResourceProvider.Current = new FolderResourceProvider(folder);
            using var sheet = new Sheet(Width, Height);
            var row = 0;
            Add("rain", [StreetArt.Far(), StreetArt.Middle(), StreetArt.Near()], new Vector2(540, 2200), 0.4f, 1, 2, 4);
            Add("petals", [HillArt.TopFar(sunIsUp: false), HillArt.TopMiddle(), HillArt.TopNear()], new Vector2(540, 2200), 1.5f, 4, 8, 14);
            Add("embers", [WorkshopArt.Far(), WorkshopArt.Middle(), WorkshopArt.Near()], new Vector2(540, 0), 0.5f, 2, 4, 8);
            Add("burst", [WorkshopArt.Far(), WorkshopArt.Middle(), WorkshopArt.Near()], new Vector2(540, 900), 0.07f, 0.17f, 0.34f, 0.6f);
            using var contact = sheet.Snapshot();
            Pictures.Save("effects", contact);

            void Add(string name, SKImage[] scene, Vector2 place, params float[] moments)
            {
                var column = 0;
                foreach (var picture in Play(name, scene, place, moments))
                {
                    var cell = SKRect.Create(column++ * Width / 4, row * Height / 4, Width / 4, Height / 4);
                    sheet.Canvas.DrawImage(picture, cell, new SKSamplingOptions(SKCubicResampler.Mitchell));
                    if (column == 3)
                        Pictures.Save("effect-" + name, picture);
                    picture.Dispose();
                }
                row++;
            }
        }
        finally
        {
            ResourceProvider.Current = before;
            Directory.Delete(folder, true);
        }
    }

    /// <summary>Pictures of the effect over its scene at the given times (seconds).</summary>
    private static IEnumerable<SKImage> Play(string name, SKImage[] scene, Vector2 place, float[] moments)
    {
        using var paper = new Sheet(Width, Height);
        foreach (var layer in scene)
        {
            paper.Canvas.DrawImage(layer, (Width - layer.Width) / 2, (Height - layer.Height) / 2, new SKSamplingOptions());
            layer.Dispose();
        }
        using var backdrop = new Texture(paper.Snapshot());
        var loader = new ParticlesNode.Loader();
        loader.Load([$"effects/{name}.json", $"effects/{name}.atlas.json"], () => { });
        var world = new WorldObject("world");
        _ = new WorldObject("scene", world) { Drawable = new Sprite(backdrop, new Material()), Position = new Vector3(0, 0, 10) };
        var effect = loader.Resource!.Spawn(name, world, new Random(3))!;
        effect.Position = new Vector3(place, 0);

        var frame = 0;
        foreach (var moment in moments)
        {
            for (; frame < moment * 30; frame++)
                effect.Update(1 / 30f);
            using var target = new RenderTarget(Width, Height);
            new Renderer().Draw(world, new Vector2(Width, Height) / 2, Height / 2f, target);
            Assert.NotEqual(backdrop.ReadPixels(), target.ReadPixels());
            using var shown = SKBitmap.FromImage(target.Image);
            yield return SKImage.FromBitmap(shown);
        }
        world.Destroy();
        loader.Unload();
    }
}
