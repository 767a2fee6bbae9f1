using System.Text.RegularExpressions;

namespace Storvane.Samples.Story;

/// <summary>Finds what the player reads otherwise than it is meant. It takes any condition and statement, and counts the unclear as 0.</summary>
internal static partial class Formula
{
    /// <summary>Variables and whole numbers, with which the player calculates.</summary>
    private const string Sum = @"[\s(-]*(\d+|[a-zA-Z_]\w*)[\s)]*([+*/%-][\s(-]*(\d+|[a-zA-Z_]\w*)[\s)]*)*";

    private const string Value = $"""({Sum}|\s*(\w+|"[^"]*")\s*)""";

    /// <summary>Whether the player can carry it out as it is meant.</summary>
    public static bool IsStatement(string statement) => Assignment().IsMatch(statement);

    /// <exception cref="FormatException">The condition would always hold, or never.</exception>
    public static void Check(string condition)
    {
        if (ComparedText().IsMatch(condition))
            throw new FormatException("two signs compare a text, as in name==\"Mira\"");
        if (Conjunction().IsMatch(Text().Replace(condition, "")))
            throw new FormatException("“&&” joins conditions that must both hold, “||” those of which one is enough");
        var parts = condition.Split(["&&", "||"], StringSplitOptions.None);
        if (condition.Length > 0 && (!parts.All(Comparison().IsMatch) || parts.Length > 1 && condition.Contains('(')))
            throw new FormatException($"“{condition}” isn’t clear: whole numbers and texts are compared as in coins>=1, key!=1 or "
                + "name==\"Mira\", with straight quotes and without brackets");
    }

    /// <summary>The words that something is set to or compared with, without quotes: variables, or texts whose quotes are missing.</summary>
    public static IEnumerable<string> WordsIn(string formula) => Word().Matches(formula).Select(match => match.Groups[1].Value);

    [GeneratedRegex("""(?<![=!<>])=\s*["']""")]
    private static partial Regex ComparedText();

    [GeneratedRegex(@"\b(and|or)\b|(?<!&)&(?!&)|(?<!\|)\|(?!\|)")]
    private static partial Regex Conjunction();

    [GeneratedRegex("\"[^\"]*\"")]
    private static partial Regex Text();

    [GeneratedRegex($"^({Sum}(([<>]=?|=){Sum})?|{Value}[=!]={Value})$")]
    private static partial Regex Comparison();

    [GeneratedRegex($@"^\s*\w+\s*(\+\+|--|=({Value}(\.\.{Value})*)?)$")]
    private static partial Regex Assignment();

    [GeneratedRegex(@"=\s*(?!true\b)(\p{L}\w*)\s*(?=$|&&|\|\|)")]
    private static partial Regex Word();
}
