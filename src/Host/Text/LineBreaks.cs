using System.Text;

namespace Storvane.Host;

/// <summary>Where a line may end: after a space, and between Japanese characters by the usual rules.</summary>
internal static class LineBreaks
{
    private const string NeverFirst =
        "、。，．・：；？！゛゜ヽヾゝゞ々ー」』）】〉》〕］｝〟’”…‥—〜～゠" +
        "ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶ" + ",.!?:;)]}»%‰℃" + "\u3000";
    private const string NeverLast = "「『（【〈《〔［｛〝‘“([{«¥￥＄№#";
    private const string PhraseEnds = "、。！？…」』） \u3000";

    public static bool Between(Rune before, Rune after)
    {
        if (before.Value == ' ')
            return after.Value is not (' ' or '—' or '–');
        if (after.Value == ' ' || IsNoBreakSpace(before) || IsNoBreakSpace(after))
            return false;
        return (IsJapanese(before) || IsJapanese(after)) && !Contains(NeverFirst, after) && !Contains(NeverLast, before);
    }

    /// <summary>Whether a reader pauses after this character.</summary>
    public static bool EndsPhrase(Rune character) => Contains(PhraseEnds, character);

    public static bool IsSpace(Rune character) => character.Value is ' ' or 0x3000;

    public static bool HasJapanese(ReadOnlySpan<char> text)
    {
        foreach (var character in text.EnumerateRunes())
        {
            if (IsJapanese(character))
                return true;
        }
        return false;
    }

    public static bool IsJapanese(Rune character) =>
        character.Value is >= 0x2E80 and <= 0xA4CF or >= 0xF900 and <= 0xFAFF or >= 0xFF00 and <= 0xFFEF or >= 0x20000 and <= 0x3FFFF;

    private static bool IsNoBreakSpace(Rune character) => character.Value is 0x00A0 or 0x202F or 0x2060 or 0xFEFF;

    private static bool Contains(string set, Rune character) => character.IsBmp && set.Contains((char)character.Value);
}
