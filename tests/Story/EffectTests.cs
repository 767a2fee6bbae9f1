using System.Numerics;
using SkiaSharp;
using Storvane.Host;
using Storvane.Player;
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
            StoryEffect.WriteAll(Path.Combine(folder, "effects"));
            ResourceProvider.Current = new FolderResourceProvider(folder);
            using var sheet = new Sheet(Width, Height);
            var row = 0;
            Add("rain", Night, new Vector2(540, 1920), 0.4f, 1, 2, 4);
            Add("petals", Dawn, new Vector2(540, 1920), 1.5f, 4, 8, 14);
            Add("embers", Workshop, new Vector2(540, 0), 0.5f, 2, 4, 8);
            Add("burst", Night, new Vector2(540, 900), 0.07f, 0.17f, 0.34f, 0.6f);
            using var contact = sheet.Snapshot();
            Pictures.Save("effects", contact);

            void Add(string name, Action<Sheet> scene, Vector2 place, params float[] moments)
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

    /// <summary>The effect over its scene at some moments, at full size.</summary>
    private static IEnumerable<SKImage> Play(string name, Action<Sheet> scene, Vector2 place, float[] moments)
    {
        using var paper = new Sheet(Width, Height);
        scene(paper);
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

    private static void Night(Sheet sheet)
    {
        sheet.Rect(0, 0, Width, Height, 0, Palette.Night, Palette.Deep, Palette.Slate);
        sheet.Glow(760, 900, 700, Palette.Amber, 0.5f);
        sheet.Rect(560, 760, 420, 260, 30, Palette.Cream, Palette.Amber);
        sheet.Rect(0, 1400, Width, 520, 0, Palette.Deep, Palette.Night);
        sheet.Glow(760, 1480, 500, Palette.Amber, 0.4f, 0.2f);
    }

    private static void Dawn(Sheet sheet)
    {
        sheet.Rect(0, 0, Width, Height, 0, Palette.Mist, Palette.Petal, Palette.Cream);
        using var hill = Shapes.Land(Width, Height, new(0, 1450), new(300, 1330), new(700, 1420), new(1080, 1300));
        sheet.Fill(hill, 0, Palette.Leaf.To(Palette.Mist, 0.3f), Palette.Leaf);
    }

    private static void Workshop(Sheet sheet)
    {
        sheet.Rect(0, 0, Width, Height, 0, Palette.Ink, Palette.Ink.To(Palette.Ember, 0.12f), Palette.Ink.To(Palette.Ember, 0.35f));
        sheet.Glow(540, 1920, 1100, Palette.Ember, 0.6f);
    }
}
