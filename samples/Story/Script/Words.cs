using System.Globalization;
using System.Text.RegularExpressions;

namespace Storvane.Samples.Story;

/// <summary>The small grammar of a script's lines.</summary>
internal static partial class Words
{
    /// <summary>Splits a line into words. Quotes keep several together, also after a key: <c>name="Lantern Hill"</c>.</summary>
    public static List<string> Split(string line) => line.Count(letter => letter == '"') % 2 == 0
        ? [.. Word().Matches(line).Select(match => match.Value)]
        : throw new FormatException("a quotation mark has no partner");

    /// <summary>Key and value of <c>key=value</c>, the value without quotes.</summary>
    public static (string Key, string Value)? KeyAndValue(string word) =>
        Setting().Match(word) is { Success: true } match ? (match.Groups[1].Value, Unquote(match.Groups[2].Value)) : null;

    public static string Unquote(string word) => word.Length > 1 && word[0] == '"' ? word[1..^1] : word;

    /// <summary>Who speaks in <c>Mira: Hello.</c>; null when nobody does.</summary>
    public static string? Speaker(string line) => Speech().Match(line) is { Success: true } match ? match.Groups[1].Value : null;

    public static string AfterSpeaker(string line) => Speech().Replace(line, "");

    /// <summary>The lines of <c>Dear Tomo,/ come home.</c> The slashes of tags end none.</summary>
    public static string[] Lines(string words) => LineEnd().Split(words);

    /// <summary>The variables that a text shows, as in <c>&lt;variable player/></c>.</summary>
    public static IEnumerable<string> VariablesIn(string text) => Variable().Matches(text).Select(match => match.Groups[1].Value);

    public static float Number(string text) => float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number)
        ? number : throw new FormatException($"“{text}” is no number such as 3 or 0.5");

    public static int WholeNumber(string text) => int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number)
        ? number : throw new FormatException($"“{text}” is no whole number");

    /// <summary>The place of a word among those that are known.</summary>
    public static int OneOf(string[] known, string word) => Array.IndexOf(known, word) is >= 0 and var place
        ? place : throw new FormatException($"“{word}” is none of {string.Join(", ", known)}");

    [GeneratedRegex("""[\w.]+[=!]?="[^"]*"|"[^"]*"|\S+""")]
    private static partial Regex Word();

    [GeneratedRegex("""^(\w+)=(?!=)(.*)$""")]
    private static partial Regex Setting();

    [GeneratedRegex("""^([\p{L}<][^\s:"]*( [^\s:"]+)*): """)]
    private static partial Regex Speech();

    [GeneratedRegex("(?<!<)/(?!>)")]
    private static partial Regex LineEnd();

    [GeneratedRegex("<variable[ =]*(.*?) */>")]
    private static partial Regex Variable();
}
