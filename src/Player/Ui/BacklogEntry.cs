namespace Storvane.Player;

/// <summary>One line of the story as the backlog shows it, perhaps in several rows.</summary>
/// <param name="Speaker">With the colon after it; empty when nobody speaks.</param>
public sealed record BacklogEntry(string Speaker, string Text)
{
    /// <summary>Splits a backlog's text into entries. Lines may contain colons, so only the given names count as speakers.</summary>
    public static IReadOnlyList<BacklogEntry> Read(string text, IEnumerable<string> speakers)
    {
        var entries = new List<BacklogEntry>();
        var names = speakers.Select(name => $"{name}:").ToArray();
        var before = "";
        foreach (var line in text.Split('\n'))
        {
            // Japanese entries end with an empty line.
            if (line == "")
            {
                before = "";
                continue;
            }

            var speaker = Array.Find(names, name => line.StartsWith($"{name} ", StringComparison.Ordinal)) ?? "";

            if (speaker == "" && GoesOn(before, line))
                entries[^1] = entries[^1] with { Text = $"{entries[^1].Text}\n{line}" };
            else
                entries.Add(new BacklogEntry(speaker, line[speaker.Length..]));
            before = line;
        }
        return entries;
    }

    /// <summary>
    /// Whether both lines are parts of one Japanese entry. Older backlogs have no empty lines between entries, so this breaks the text
    /// again and looks whether the first line ends at the same place.
    /// </summary>
    private static bool GoesOn(string line, string next) => JpLineBreaker.IsMostlyJapanese(line)
        && JpLineBreaker.BreakLines(line + next, Backlog.CharsPerLine).StartsWith($"{line}\n", StringComparison.Ordinal);
}
