using System.Text;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>A character's picture: the font that has it, and how far it moves the pen at font size 1.</summary>
internal readonly record struct Glyph(SKTypeface Typeface, ushort Id, float Advance);

/// <summary>Finds each character in the Latin font, then in the Japanese one, then in any font of the system.</summary>
internal sealed class Glyphs
{
    /// <summary>Characters that both fonts have and draw differently.</summary>
    private const string Shared = "…‥—―“”‘’";

    private static readonly string[] Latin = ["Noto Serif", "Georgia", "Times New Roman", "DejaVu Serif"];
    private static readonly string[] Japanese = ["Noto Serif CJK JP", "Hiragino Mincho ProN", "Yu Mincho", "MS Mincho", "Yu Gothic"];
    private static readonly string[] JapaneseLanguage = ["ja"];

    private static readonly Glyphs?[] Styles = new Glyphs?[4];

    private readonly Dictionary<(int Character, bool Japanese), Glyph> _glyphs = [];
    private readonly SKFontStyle _style;
    private readonly SKTypeface _latin;
    private readonly SKTypeface _japanese;

    private Glyphs(bool bold, bool italic)
    {
        _style = (bold, italic) switch
        {
            (true, true) => SKFontStyle.BoldItalic,
            (true, false) => SKFontStyle.Bold,
            (false, true) => SKFontStyle.Italic,
            _ => SKFontStyle.Normal,
        };
        _latin = Find(Latin);
        _japanese = Find(Japanese);
    }

    public static Glyphs For(bool bold, bool italic) =>
        Styles[(bold ? 1 : 0) + (italic ? 2 : 0)] ??= new Glyphs(bold, italic);

    public Glyph Find(Rune character, bool inJapanese)
    {
        var key = (character.Value, inJapanese && character.IsBmp && Shared.Contains((char)character.Value));
        return _glyphs.TryGetValue(key, out var glyph) ? glyph : _glyphs[key] = Make(key.Value, key.Item2);
    }

    private Glyph Make(int character, bool japanese) =>
        (japanese ? Find(_japanese, character) : null)
        ?? Find(_latin, character) ?? Find(_japanese, character)
        ?? Find(SKFontManager.Default.MatchCharacter(null, _style, JapaneseLanguage, character), character)
        ?? new Glyph(_latin, 0, 0.6f);

    private static Glyph? Find(SKTypeface? typeface, int character)
    {
        if (typeface is null)
            return null;
        const float measuringSize = 1000;
        using var font = new SKFont(typeface, measuringSize) { LinearMetrics = true, Hinting = SKFontHinting.None };
        var id = font.GetGlyph(character);
        return id == 0 ? null : new Glyph(typeface, id, font.GetGlyphWidths([id])[0] / measuringSize);
    }

    private SKTypeface Find(string[] families)
    {
        foreach (var family in families)
        {
            var typeface = SKFontManager.Default.MatchFamily(family, _style);
            if (typeface?.FamilyName == family)
                return typeface;
        }
        Log.Warn($"None of the fonts {string.Join(", ", families)} is installed; {SKTypeface.Default.FamilyName} takes their place");
        return SKTypeface.Default;
    }
}
