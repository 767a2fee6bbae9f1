using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>The colour that a layer or an object gives to what it shows, and how much of the picture's own colour is left.</summary>
public readonly record struct Tint(SKColorF Color, float Saturation)
{
    public static readonly Tint None = new(new SKColorF(1, 1, 1, 1), 1);

    public static Tint operator *(Tint a, Tint b) => new(a.Color * b.Color, a.Saturation * b.Saturation);

    /// <summary>The tint a share of the way to another; the share is kept within 0 and 1.</summary>
    public Tint Towards(Tint end, float t)
    {
        t = Math.Clamp(t, 0, 1);
        return new Tint(Color.Towards(end.Color, t), float.Lerp(Saturation, end.Saturation, t));
    }

    /// <summary>Moves a colour towards the grey of its brightness, and its alpha towards 1.</summary>
    public static SKColorF Saturate(SKColorF color, float saturation)
    {
        var grey = 0.299f * color.Red + 0.587f * color.Green + 0.114f * color.Blue;
        return new SKColorF(
            grey + (color.Red - grey) * saturation,
            grey + (color.Green - grey) * saturation,
            grey + (color.Blue - grey) * saturation,
            1 + (color.Alpha - 1) * saturation);
    }
}
