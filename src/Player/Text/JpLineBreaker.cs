using System.Globalization;
using System.Text;

namespace Storvane.Player;

/// <summary>
/// Breaks Japanese text, which has no spaces to break at, into lines of the same number of characters. A break moves back where the
/// next line would begin with a character that must not stand there, or this one end with an opening bracket. The text must be free
/// of tags.
/// </summary>
public static class JpLineBreaker
{
    private const char ZeroWidthSpace = '\u200B';
    private const string NeverFirst = "っ？！。、…：；）°ー〜";

    public static bool CanStartLine(char character) =>
        !char.IsPunctuation(character) && !NeverFirst.Contains(character) && !char.IsLowSurrogate(character);

    private static bool Opens(char character) =>
        char.GetUnicodeCategory(character) is UnicodeCategory.OpenPunctuation or UnicodeCategory.InitialQuotePunctuation;

    /// <summary>Drops the line breaks that the text already has.</summary>
    public static string BreakLines(string text, int charsPerLine)
    {
        if (charsPerLine < 1 || text == "")
            return text;

        text = text.Replace($"{ZeroWidthSpace}", "").Replace("...", "…").Replace("\r", "").Replace("\n", "");
        var lines = new StringBuilder();
        var start = 0;
        while (start + charsPerLine < text.Length)
        {
            var length = charsPerLine;
            while (length > 0 && (!CanStartLine(text[start + length]) || Opens(text[start + length - 1])))
                length--;

            // A wrong first character is better than a line of less than half the width, or an empty one.
            if (length < Math.Max(1, charsPerLine / 2))
                length = charsPerLine;
            lines.Append(text, start, length).Append('\n');
            start += length;
        }
        return lines.Append(text, start, text.Length - start).ToString();
    }

    /// <summary>Whether more than a third of the letters are Japanese; digits, spaces and punctuation don't count.</summary>
    public static bool IsMostlyJapanese(string? text)
    {
        int japanese = 0, other = 0;
        foreach (var character in text ?? "")
        {
            if (character <= ' ' || character == ZeroWidthSpace
                || char.IsSeparator(character) || char.IsNumber(character) || char.IsPunctuation(character))
                continue;
            if (character is >= '\u3000' and <= '\u30FF' or >= '\u4E00' and <= '\u9FBF' or >= '\uFF00' and <= '\uFFEF')
                japanese++;
            else
                other++;
        }
        return other < 2 * japanese;
    }
}
