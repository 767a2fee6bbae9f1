namespace Storvane.Player;

/// <summary>Prepares story text for labels.</summary>
public static class StoryText
{
    private const char NoBreakSpace = '\u00A0';

    /// <summary>Keeps a short text, such as a name, on one line.</summary>
    public static string NoBreakSpaces(string text) => text.Replace(' ', NoBreakSpace);

    /// <summary>Breaks Japanese text into lines of so many characters, without tags and so that a label doesn't break them again.</summary>
    public static string BreakJapanese(string text, int charsPerLine) =>
        charsPerLine < 1 ? text : NoBreakSpaces(JpLineBreaker.BreakLines(new RichTextMarkup(text).GetPlainText(), charsPerLine));
}
