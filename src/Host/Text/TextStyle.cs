using SkiaSharp;

namespace Storvane.Host;

/// <summary>How a text looks before its own inline tags change it.</summary>
public sealed record TextStyle(float Size)
{
    public SKColorF Color { get; init; } = new(1, 1, 1);
    public bool Bold { get; init; }
    public bool Italic { get; init; }
    public TextAlign Align { get; init; }

    /// <summary>Distance between two baselines, as a multiple of the font size.</summary>
    public float LineHeight { get; init; } = 1.4f;

    /// <summary>Thickens every stroke by so much. Dark letters on a light ground look thinner than they are.</summary>
    public float Weight { get; init; }

    /// <summary>A soft glow around the letters that keeps them readable on any picture; none by default.</summary>
    public SKColor Halo { get; init; }

    /// <summary>Whether b, i, color and size tags are obeyed; off for text that a reader types.</summary>
    public bool Markup { get; init; } = true;
}

public enum TextAlign
{
    Left,
    Center,
    Right,
}
