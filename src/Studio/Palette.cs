using SkiaSharp;

namespace Storvane.Studio;

/// <summary>The colours that pictures are drawn with: cool depth and one warm light.</summary>
public static class Palette
{
    public static readonly SKColor
        Ink = SKColor.Parse("#20242E"), Night = SKColor.Parse("#14213A"), Deep = SKColor.Parse("#1E3352"),
        Slate = SKColor.Parse("#35506F"), Mist = SKColor.Parse("#8FA9BD"), Leaf = SKColor.Parse("#5E7F73"),
        Paper = SKColor.Parse("#F6EBDD"), Cream = SKColor.Parse("#FFD9A0"), Amber = SKColor.Parse("#F4A64A"),
        Ember = SKColor.Parse("#E2643C"), Rose = SKColor.Parse("#E9A0A6"), Petal = SKColor.Parse("#F7CFD2");

    /// <summary>A colour part of the way to another.</summary>
    public static SKColor To(this SKColor from, SKColor to, float part) => new(
        (byte)(from.Red + (to.Red - from.Red) * part),
        (byte)(from.Green + (to.Green - from.Green) * part),
        (byte)(from.Blue + (to.Blue - from.Blue) * part),
        (byte)(from.Alpha + (to.Alpha - from.Alpha) * part));

    public static SKColor Fade(this SKColor color, float alpha) => color.WithAlpha((byte)(Math.Clamp(alpha, 0, 1) * 255));
}
