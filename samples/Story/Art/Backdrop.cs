using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>A part of a background: larger than the screen on every side, so that the camera can pan and zoom out.</summary>
internal static class Backdrop
{
    public const int ScreenWidth = 1080, ScreenHeight = 1920, MarginX = 160, MarginY = 280;
    public const int Width = ScreenWidth + 2 * MarginX, Height = ScreenHeight + 2 * MarginY;
    public const float Left = -MarginX, Top = -MarginY, Right = ScreenWidth + MarginX, Bottom = ScreenHeight + MarginY;

    /// <summary>Draws in the screen's coordinates, from its top left.</summary>
    public static SKImage Draw(int seed, Action<Sheet> paint)
    {
        using var sheet = new Sheet(Width, Height, seed);
        sheet.Canvas.Translate(MarginX, MarginY);
        paint(sheet);
        sheet.Canvas.ResetMatrix();
        sheet.Grain();
        return sheet.Snapshot();
    }

    /// <summary>Fills all of it in colours that run from its top to its bottom.</summary>
    public static void Cover(this Sheet sheet, params SKColor[] down) => sheet.Rect(Left, Top, Width, Height, 0, down);
}
