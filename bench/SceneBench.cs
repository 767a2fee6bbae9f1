/*
 * Times a moving scene at three depths: updating alone, updating and recording the drawing, and a
 * whole frame through a window. Play fills the scene with objects and starts their commands. Run
 * then keeps using the same world, animator and renderer, so the movement goes on from one
 * measurement into the next instead of starting afresh. Each update ticks the animator before the
 * scene module, and drawing comes after both.
 */
using System.Numerics;
using SkiaSharp;
using Storvane.Host;
using Storvane.Player;
using Storvane.Player.Commands;

namespace Storvane.Bench;

/// <summary>300 objects in 5 layers, the farthest of each layer as large as the screen, all moving and changing colour.</summary>
internal static class SceneBench
{
    private const int Objects = 300, Layers = 5, Width = 540, Height = 960;
    /// <summary>
    /// At 1/30 a frame, a movement of 20 takes 600 updates, counted over all three measurements
    /// together because they share one animator.
    /// </summary>
    private const float Frame = 1 / 30f, Long = 20;

    public static void Run()
    {
        using var window = new Window(new FrameLoop(), "Scene", Width, Height);
        using var picture = new Picture();
        var world = new WorldObject("world");
        var scene = new Scene2D(new Engine(new Input()) { Screen = (Width, Height) }, world);
        var animator = Play(scene, picture);
        var renderer = new Renderer();

        Measure.Milliseconds("update", Update);
        Measure.Milliseconds("update and record", () =>
        {
            Update();
            using var recorder = new SKPictureRecorder();
            Draw(recorder.BeginRecording(new SKRect(0, 0, Width, Height)));
            // The recording is thrown away unplayed, so this measures issuing the drawing calls
            // and not filling pixels.
            recorder.EndRecording().Dispose();
        });
        Measure.Milliseconds("whole frame", () => window.RunFrame(Frame, canvas =>
        {
            Update();
            Draw(canvas);
        }));

        void Update()
        {
            animator.Tick(Frame);
            ((IModule)scene).UpdateModule(animator, Frame);
        }

        void Draw(SKCanvas canvas) => renderer.Draw(world, new Camera(Vector2.Zero, Scene2D.ViewHalfHeight, Width, Height), canvas);
    }

    private static CommandAnimator Play(Scene2D scene, IResources resources)
    {
        // The fixed seed gives the same places, targets and colours in each run, which keeps the
        // times comparable.
        var random = new Random(1);
        var descriptions = new List<NodeDescription?>();
        var commands = new List<Command>();
        for (var i = 0; i < Objects; i++)
        {
            var id = $"{i}";
            // Objects 0 to 4 cover the screen, one in each layer because the layer is i % 5. The
            // others start wholly on the screen: x is at most 449, and 449 + 90 is below 540.
            var (x, y, w, h) = i < Layers ? (0, 0, Width, Height) : (random.Next(Width - 90), random.Next(Height - 90), 90, 90);
            descriptions.Add(new ImageNode.Description { id = id, path = "picture", layer = $"{i % Layers}", x = x, y = y, w = w, h = h });
            commands.Add(new AddObject { objectID = id, descriptionID = id });
            commands.Add(new MoveObjectXY { objectID = id, x = random.Next(-99, 99), y = random.Next(-99, 99), time = Long });
            commands.Add(new SetObjectColor { objectID = id, r = random.NextSingle(), saturation = 0, time = Long });
        }
        commands.Add(new MoveCameraXY { x = 100, scale = 2, time = Long });

        scene.SetCanvasSize(Width, Height);
        scene.SetLayers([.. Enumerable.Range(0, Layers).Select(i => new LayerDescription { name = $"{i}", influence = 0.5f + 0.1f * i })]);
        scene.SetDescriptions(descriptions);

        IModule module = scene;
        var animator = new CommandAnimator();
        // Set at time 0, ahead of whatever the commands add; Tick(0) then handles the start
        // without using up any of the long movements.
        animator.AddEvent(null, 0, _ => module.BeginCommands(animator, commands, resources));
        commands.ForEach(command => module.Apply(animator, command, resources));
        animator.Tick(0);
        return animator;
    }

    private sealed class Picture : IResources, IDisposable
    {
        private readonly Texture _texture = Draw();

        /// <summary>
        /// Ignores the path, so all objects share one texture; asking for a type that the texture
        /// isn't gives null.
        /// </summary>
        public T? Get<T>(params string[] args) where T : class => _texture as T;

        public void Dispose() => _texture.Dispose();

        private static Texture Draw()
        {
            using var surface = SKSurface.Create(new SKImageInfo(256, 256));
            using var paint = new SKPaint { IsAntialias = true };
            paint.Color = SKColors.SandyBrown;
            surface.Canvas.DrawOval(128, 128, 120, 90, paint);
            return new Texture(surface.Snapshot());
        }
    }
}
