using System.Text.RegularExpressions;

namespace Storvane.Player;

/// <summary>Prepares story text for labels.</summary>
public static partial class StoryText
{
    private const char NoBreakSpace = '\u00A0';

    /// <summary>Keeps a short text, such as a name, on one line.</summary>
    public static string NoBreakSpaces(string text) => text.Replace(' ', NoBreakSpace);

    /// <summary>Puts a no-break space after Russian words of one letter, which must not end a line.</summary>
    public static string KeepTogether(string text) => ShortWord().Replace(text, $"{NoBreakSpace}");

    /// <summary>Breaks Japanese text into lines of so many characters, without tags and so that a label doesn't break them again.</summary>
    public static string BreakJapanese(string text, int charsPerLine) =>
        charsPerLine < 1 ? text : NoBreakSpaces(JpLineBreaker.BreakLines(new RichTextMarkup(text).GetPlainText(), charsPerLine));

    [GeneratedRegex(@"(?<=(^|[\s«>(])[вксуоиаяВКСУОИАЯ]) ")]
    private static partial Regex ShortWord();
}
