using Storvane.Player;
using Storvane.Player.Commands;

namespace Storvane.Samples.Story;

/// <summary>Makes a command of a line that names it, such as <c>PlayBGM music/embers.wav fadeTime=2</c>.</summary>
internal static class CommandLine
{
    private static readonly Dictionary<string, Type> Commands = typeof(Command).Assembly.GetTypes()
        .Where(type => type.IsSubclassOf(typeof(Command)) && !type.IsAbstract && type.Namespace == typeof(Text).Namespace)
        .ToDictionary(type => type.Name);

    /// <param name="translation">Replaces the texts in quotes, in their order, and the values of the keys that it names.</param>
    public static Command Read(string line, string? translation)
    {
        var words = Words.Split(line);
        if (!Commands.TryGetValue(words[0], out var type))
            throw new FormatException(words[0] == "Clear"
                ? "Clear stands alone: it removes everything, and RemoveObject one object"
                : $"there is no command “{words[0]}” (what is told begins with “>”, what is said with “Name:”)");

        words.RemoveAt(0);
        var translated = Words.Split(translation ?? "");
        var command = type == typeof(Expression) ? Statement(translated.Count > 0 ? translated : words) : Make(type, words, translated);
        if (Members.Missing(command) is { } missing)
            throw new FormatException($"{type.Name} needs its {missing}: it takes {Members.NamesOf(type)}");
        if (command is Count { count: 0 } limit)
            limit.count = int.MaxValue; // Without taps that are enough it is a time limit.
        // Older names for a kind of transition mean its direction, too.
        return command is LegacyCommand old ? old.LegacyFix() : command;
    }

    /// <summary>A statement is one word, as it stands: a text has quotes, <c>name="Mira"</c>, a calculation has none, <c>visits=visits+1</c>.</summary>
    private static Expression Statement(List<string> words)
    {
        var statement = words.Count == 1 ? Words.Unquote(words[0]) : "";
        return Formula.IsStatement(statement)
            ? new Expression { expression = statement }
            : throw new FormatException("Expression needs one statement without spaces, such as visits=visits+1 or name=\"Mira\"; "
                + "there are only whole numbers and straight quotes");
    }

    private static Command Make(Type type, List<string> words, List<string> translated)
    {
        var command = (Command)Activator.CreateInstance(type)!;
        var members = new Queue<string>(Members.TextsOf(type).Select(text => text.Name));
        var texts = new Queue<string>(translated.Where(IsText));
        foreach (var word in words)
        {
            var value = IsText(word) && texts.Count > 0 ? texts.Dequeue() : word;
            if (Words.KeyAndValue(value) is var (key, set))
                Members.Set(command, key, set);
            else if (members.TryDequeue(out var name) && (name != "condition" || type == typeof(Condition) || IsText(value)))
                Members.Set(command, name, Words.Unquote(value));
            else
                throw new FormatException($"{type.Name} has no use for “{value}”: its {Members.NamesOf(type)} are set as in x=2, "
                    + "and a condition or words that belong together need quotes");
        }
        foreach (var word in translated.Where(word => !IsText(word)).Concat(texts))
        {
            if (Words.KeyAndValue(word) is not var (key, set))
                throw new FormatException($"the translation’s {word} translates nothing");
            Members.Set(command, key, set);
        }
        return command;
    }

    private static bool IsText(string word) => word.StartsWith('"');
}
