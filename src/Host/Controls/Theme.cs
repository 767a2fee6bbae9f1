using SkiaSharp;

namespace Storvane.Host;

/// <summary>
/// The one place for colours, type sizes, spacing and motion of all controls.
/// Lengths are in units of a screen that is <see cref="Screen.UnitsHigh"/> units high.
/// </summary>
public static class Theme
{
    public static readonly SKColor Night = new(0x14, 0x21, 0x3A);
    public static readonly SKColor Deep = new(0x1E, 0x33, 0x52);
    public static readonly SKColor Slate = new(0x35, 0x50, 0x6F);
    public static readonly SKColor Mist = new(0x8F, 0xA9, 0xBD);
    public static readonly SKColor Paper = new(0xF6, 0xEB, 0xDD);
    public static readonly SKColor Cream = new(0xFF, 0xD9, 0xA0);
    public static readonly SKColor Amber = new(0xF4, 0xA6, 0x4A);
    public static readonly SKColor Ember = new(0xE2, 0x64, 0x3C);
    public static readonly SKColor Ink = new(0x20, 0x24, 0x2E);

    /// <summary>All distances are multiples of this.</summary>
    public const float Step = 8;
    public const float Gap = 2 * Step;
    public const float Padding = 4 * Step;
    public const float Radius = 3 * Step;

    /// <summary>The smallest thing that a finger should have to hit.</summary>
    public const float Touch = 9 * Step;

    public const float SmallText = 26;
    public const float BodyText = 32;
    public const float TitleText = 40;

    /// <summary>Seconds for an answer to a touch, and for a panel to come or go.</summary>
    public const float Quick = 0.1f;
    public const float Gentle = 0.2f;

    public static readonly TextStyle Body = new(BodyText) { Color = Paper };
    public static readonly TextStyle Small = new(SmallText) { Color = Mist };
    public static readonly TextStyle Title = new(TitleText) { Color = Paper, Bold = true, LineHeight = 1.25f };

    /// <summary>A panel that text stays readable on, whatever scene is behind it.</summary>
    public static readonly Surface Panel = new(Night.WithAlpha(0xF7), Radius) { HasShadow = true, Edge = Mist.WithAlpha(0x38) };

    public static readonly Surface Field = new(Deep, 2 * Step) { Edge = Mist.WithAlpha(0x60) };

    /// <summary>Dims what lies under a dialog.</summary>
    public static readonly Surface Backdrop = new(new SKColor(0x10, 0x19, 0x30, 0xB0));
}
