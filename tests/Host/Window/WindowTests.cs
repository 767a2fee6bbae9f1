using System.Numerics;
using SkiaSharp;
using Storvane.Tests;
using Xunit;

namespace Storvane.Host.Tests.Window;

/// <summary>Needs a screen; a virtual one will do.</summary>
public sealed class WindowTests
{
    [Fact]
    public void AWindowShowsTheWorldAndReportsAClick()
    {
        var loop = new FrameLoop();
        using var window = new Host.Window(loop, "Storvane", 360, 640);
        var square = new WorldObject("square") { Scale = new Vector2(100), Position = new Vector3(130, 270, 0) };
        square.Drawable = new Sprite(Texture.White, new Material()) { Color = new SKColorF(1, 0, 0) };
        var renderer = new Renderer();
        var clicks = new List<Vector2>();
        loop.OnUpdate(UpdateOrder.Story, _ =>
        {
            if (loop.Input.WentDown)
                clicks.Add(loop.Input.Pointer);
        });

        Frame();
        Mouse.Click(20, 30);
        Frame();
        Frame();

        using var picture = window.Capture();
        Pictures.Save("window", picture);
        using var pixels = SKBitmap.FromImage(picture);
        Assert.Equal(SKColors.Red, pixels.GetPixel(180, 320));
        Assert.Equal([new Vector2(20, window.Height - 1 - 30)], clicks);

        void Frame() => window.RunFrame(1 / 30.0, canvas =>
            renderer.Draw(square, new Camera(new Vector2(180, 320), 320, window.Width, window.Height), canvas));
    }
}
