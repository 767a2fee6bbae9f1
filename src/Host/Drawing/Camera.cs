using System.Numerics;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>What part of the world is seen: a centre and the height that fits above and below it, in a picture of some size.</summary>
public readonly record struct Camera(Vector2 Centre, float HalfHeight, int PixelWidth, int PixelHeight)
{
    private float PixelsPerUnit => PixelHeight / (2 * HalfHeight);

    /// <summary>A point in pixels from the bottom left, as a world point.</summary>
    public Vector2 ScreenToWorld(Vector2 pixel) => Centre + (pixel - Middle) / PixelsPerUnit;

    /// <summary>A world point in pixels from the bottom left.</summary>
    public Vector2 WorldToScreen(Vector2 point) => Middle + (point - Centre) * PixelsPerUnit;

    /// <summary>From the world, y up, to a canvas, y down: the one place where y changes direction.</summary>
    internal Matrix3x2 ToCanvas => Matrix3x2.CreateTranslation(-Centre)
        * Matrix3x2.CreateScale(PixelsPerUnit, -PixelsPerUnit)
        * Matrix3x2.CreateTranslation(Middle);

    private Vector2 Middle => new(PixelWidth / 2f, PixelHeight / 2f);
}
