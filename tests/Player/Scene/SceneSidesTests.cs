using SkiaSharp;
using Storvane.Host;
using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests;

public sealed class SceneSidesTests
{
    /// <summary>The sides mirror the scene's colours, but darker.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheSceneShinesOnItsSides(bool inWindow)
    {
        using var window = inWindow ? new Window(new FrameLoop(), "Sides", 960, 540) : null;
        using var sides = new SceneSides();
        using var hill = Art.Hill();
        using var screen = new RenderTarget(960, 540);
        var canvas = screen.BeginDrawing();
        canvas.DrawImage(hill.Image, new SKRect(328, 0, 632, 540), new SKSamplingOptions(SKFilterMode.Linear));
        sides.Draw(canvas, 960, 540, 328.125f);

        Pictures.Save(inWindow ? "sides-in-window" : "sides", screen);
        foreach (var (x, inside) in (ReadOnlySpan<(int, int)>)[(280, 370), (680, 590)])
        {
            var (beside, scene) = (screen.ReadPixel(x, 300), screen.ReadPixel(inside, 300));
            Assert.InRange(beside.Red, scene.Red * 0.25, scene.Red * 0.6);
            Assert.True(beside.Red > beside.Green, "The evening's red is still red");
        }
    }
}
