using System.Text.RegularExpressions;

namespace Storvane.Samples.Story;

/// <summary>Finds what the player reads otherwise than it is meant. It takes any condition and statement, and counts the unclear as 0.</summary>
internal static partial class Formula
{
    /// <summary>What stands for a condition in brackets once it has been read.</summary>
    private const string Truth = "✓";

    private const string Number = @"\s*-?\s*(\d+|[a-zA-Z_]\w*)\s*";

    /// <summary>Variables and whole numbers, with which the player calculates.</summary>
    private const string Sum = $"{Number}([+*/%-]{Number})*";

    private const string Value = $"""({Sum}|\s*(\w+|"[^"]*")\s*)""";

    /// <summary>Whether the player can carry it out as it is meant.</summary>
    public static bool IsStatement(string statement) => Assignment().IsMatch(WithoutBrackets(statement));

    /// <exception cref="FormatException">The condition would always hold, or never.</exception>
    public static void Check(string condition)
    {
        if (ComparedText().IsMatch(condition))
            throw new FormatException("two signs compare a text, as in name==\"Mira\"");
        if (Conjunction().IsMatch(Text().Replace(condition, "")))
            throw new FormatException("“&&” joins conditions that must both hold, “||” those of which one is enough");
        if (condition.Length > 0 && !IsClear(condition))
            throw new FormatException($"“{condition}” isn’t clear: whole numbers and texts are compared as in coins>=1, key!=1 or "
                + "name==\"Mira\", with straight quotes; brackets go around all comparisons of numbers or around none, as in "
                + "(key=1)&&(coins>1)");
    }

    /// <summary>All words without quotes: variables, or texts whose quotes are missing.</summary>
    public static IEnumerable<string> VariablesIn(string formula) =>
        Word().Matches(Text().Replace(formula, "")).Select(match => match.Value);

    /// <summary>Takes a condition apart like the player, which calculates the whole if there are brackets but no texts.</summary>
    private static bool IsClear(string condition)
    {
        if (condition.Contains('(') && !condition.Contains('"'))
            return WithoutBrackets($"({condition})").Trim() is "1" or Truth;
        var join = condition.IndexOf(condition.Contains("||") ? "||" : "&&", StringComparison.Ordinal);
        return join < 0 ? Comparison().IsMatch(condition) : IsClear(condition[..join]) && IsClear(condition[(join + 2)..]);
    }

    /// <summary>Puts a number or a truth for what is in brackets, from the innermost outwards. What isn't clear stays.</summary>
    private static string WithoutBrackets(string formula)
    {
        var read = Bracket().Replace(formula, bracket => bracket.Groups["sum"].Success ? " 1 " : $" {Truth} ");
        return read == formula ? formula : WithoutBrackets(read);
    }

    [GeneratedRegex("""(?<![=!<>])=\s*["']""")]
    private static partial Regex ComparedText();

    [GeneratedRegex(@"\b(and|or)\b|(?<!&)&(?!&)|(?<!\|)\|(?!\|)")]
    private static partial Regex Conjunction();

    [GeneratedRegex("\"[^\"]*\"")]
    private static partial Regex Text();

    [GeneratedRegex($"^({Sum}(([<>]=?|=){Sum})?|{Value}[=!]={Value})$")]
    private static partial Regex Comparison();

    /// <summary>The player takes truths for 1 or 0, multiplies them for “&amp;&amp;” and adds them for “||”.</summary>
    [GeneratedRegex($@"\(((?<sum>{Sum})|{Sum}([<>]=?|[=!]?=){Sum}|\s*{Truth}\s*((&&|\|\|)\s*{Truth}\s*)*)\)")]
    private static partial Regex Bracket();

    [GeneratedRegex($@"^\s*\w+\s*(\+\+|--|=({Value}(\.\.{Value})*)?)$")]
    private static partial Regex Assignment();

    [GeneratedRegex(@"\b(?!(true|false)\b)[\p{L}_]\w*", RegexOptions.IgnoreCase)]
    private static partial Regex Word();
}
