/*
 * Draws the same scene in one window twice, as a tree of objects through the Renderer and with
 * plain Skia calls, and prints the ratio of the times. Scatter builds the tree, and the bare pass
 * copies its places and colours from there. Both passes end with the same text, and an empty frame
 * shows how much the window itself costs.
 */
using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Bench;

/// <summary>1,000 turned, tinted sprites in 10 materials and a page of text, beside the same by bare library calls.</summary>
internal static class DrawingBench
{
    private const int Sprites = 1000, Materials = 10, Width = 540, Height = 960;

    public static void Run()
    {
        var loop = new FrameLoop();
        using var window = new Window(loop, "Drawing", Width, Height);
        using var picture = Leaf();
        var page = string.Concat(Enumerable.Repeat("Rain ran down the window of the last tram. ", 30));
        using var text = new TextBlock(page, new TextStyle(20), Width - 40);
        var (root, colors) = Scatter(picture);
        var renderer = new Renderer();
        // Centred at 270, 480 with half the height as its extent, so one unit of the world is one
        // pixel and y runs upwards from the bottom edge.
        var camera = new Camera(new Vector2(Width / 2f, Height / 2f), Height / 2f, Width, Height);

        var ours = Measure.Milliseconds("our world, turning", () => Frame(canvas =>
        {
            foreach (var child in root.Children)
                child.Turn++;
            renderer.Draw(root, camera, canvas);
            text.Draw(canvas, 20, 20);
        }));

        var paints = colors.Select(PaintOf).ToArray();
        // Reaches 32 to the right and 32 up from the position, like the sprites.
        var (area, sampling) = (new SKRect(0, -32, 32, 0), new SKSamplingOptions(SKFilterMode.Linear));
        // Copied into an array, so the bare pass needs no tree and can advance the turns in place.
        var places = root.Children.Select(child => (child.Position, child.Turn)).ToArray();
        var bare = Measure.Milliseconds("bare library calls", () => Frame(canvas =>
        {
            for (var i = 0; i < places.Length; i++)
            {
                canvas.Save();
                // Skia's y runs downwards: 100 in the world becomes 860 here. The angle changes
                // its sign for the same reason.
                canvas.Translate(places[i].Position.X, Height - places[i].Position.Y);
                canvas.RotateDegrees(-places[i].Turn++);
                canvas.DrawImage(picture.Image, area, sampling, paints[i % Materials]);
                canvas.Restore();
            }
            text.Draw(canvas, 20, 20);
        }));
        Console.WriteLine($"ours / bare = {ours / bare:0.00}");
        Measure.Milliseconds("an empty frame", () => Frame(_ => { }));

        void Frame(Action<SKCanvas> draw) => window.RunFrame(1 / 30.0, draw);
    }

    private static (WorldObject Root, SKColorF[] Colors) Scatter(Texture picture)
    {
        var random = new Random(1);
        // Ten hues, 36 degrees apart, go once round the colour circle.
        var colors = Enumerable.Range(0, Materials).Select(i => SKColorF.FromHsl(i * 36, 60, 60, 1)).ToArray();
        var materials = colors.Select(color => new Material { Color = color }).ToArray();
        var root = new WorldObject("root");
        // Materials alternate, so neighbours never share one. The bare pass picks its paints by
        // the same i % Materials and needs the children in this order.
        for (var i = 0; i < Sprites; i++)
            _ = new WorldObject("leaf", root)
            {
                Position = new Vector3(random.Next(Width), random.Next(Height), 0),
                Turn = random.Next(360),
                Drawable = new Sprite(picture, materials[i % Materials]) { Width = 32, Height = 32 }
            };
        return (root, colors);
    }

    private static Texture Leaf()
    {
        using var surface = SKSurface.Create(new SKImageInfo(64, 64));
        using var paint = new SKPaint { Color = SKColors.White, IsAntialias = true };
        surface.Canvas.DrawOval(32, 32, 28, 14, paint);
        return new Texture(surface.Snapshot());
    }

    /// <summary>
    /// Modulate multiplies the picture by the colour, so the white leaf takes on the tint and its
    /// surroundings stay transparent.
    /// </summary>
    private static SKPaint PaintOf(SKColorF color) =>
        new() { ColorFilter = SKColorFilter.CreateBlendMode((SKColor)color, SKBlendMode.Modulate) };
}
