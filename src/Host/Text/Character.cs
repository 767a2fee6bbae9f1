using System.Text;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>
/// The look of a stretch of characters. Without a colour it has that of the text's style. In Japanese text, dots, dashes and quotes
/// come from the Japanese font, too.
/// </summary>
internal readonly record struct CharacterLook(float Size, SKColor? Color, bool Bold, bool Italic, bool InJapanese);

/// <summary>A visible character of a text with its look and its picture.</summary>
internal readonly record struct Character(Rune Rune, CharacterLook Look)
{
    public Glyph Glyph { get; } = Glyphs.For(Look.Bold, Look.Italic).Find(Rune, Look.InJapanese);

    /// <summary>How far it moves the pen; line ends and tabs don't.</summary>
    public float Advance => Rune.Value < ' ' ? 0 : Glyph.Advance * Look.Size;
}
