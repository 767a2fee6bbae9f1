using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Tests;

/// <summary>Uses a screen the way a reader does: looks, points, taps, drags and types.</summary>
internal sealed class Hand
{
    private const int Width = 720;
    private const int Height = 1280;
    private readonly SKSurface _surface = SKSurface.Create(new SKImageInfo(Width, Height));

    public Hand(params ReadOnlySpan<Control> layers)
    {
        Screen.Add(layers);
        Look();
    }

    public Screen Screen { get; } = new();

    public void Look() => Screen.Draw(_surface.Canvas, Width, Height);

    public void Tap(Control control) => Tap(control.Box.MidX, control.Box.MidY);

    public void Tap(float x, float y)
    {
        Rest();
        TapAtOnce(x, y);
    }

    /// <summary>Taps before the eye can follow, as with the second tap of a double one.</summary>
    public void TapAtOnce(float x, float y) => Do(new Input { Pointer = Pixel(x, y), WentDown = true, WentUp = true });

    public void Drag(Control from, float right, float down)
    {
        Rest();
        var (x, y) = (from.Box.MidX, from.Box.MidY);
        Do(new Input { Pointer = Pixel(x, y), WentDown = true });
        Do(new Input { Pointer = Pixel(x + right, y + down) });
        Do(new Input { Pointer = Pixel(x + right, y + down), WentUp = true });
    }

    public void Type(string text, params ReadOnlySpan<EditKey> keys)
    {
        var input = new Input { Text = text };
        foreach (var key in keys)
            input.Keys.Add(new KeyPress(key));
        Do(input);
    }

    /// <summary>Whether something took the back key.</summary>
    public bool GoBack()
    {
        var input = new Input();
        input.PressBack();
        Do(input);
        return !input.TakeBack();
    }

    public void Do(Input input)
    {
        Screen.Update(input, 1 / 30f);
        Look();
    }

    /// <summary>Takes the time to see what there is.</summary>
    public void Rest()
    {
        for (var frame = 0; frame < 15; frame++)
            Do(new Input());
    }

    public static Vector2 Pixel(float x, float y) => new(x, Height - y);
}
