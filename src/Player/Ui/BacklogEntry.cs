namespace Storvane.Player;

/// <summary>One line of the story as the backlog shows it, perhaps in several rows.</summary>
/// <param name="Speaker">With the colon after it; empty when nobody speaks.</param>
public sealed record BacklogEntry(string Speaker, string Text)
{
    /// <summary>Finds the entries of a backlog's text. Only those who speak in the story count as speakers.</summary>
    public static IReadOnlyList<BacklogEntry> Read(string text, IEnumerable<string> speakers)
    {
        var entries = new List<BacklogEntry>();
        var names = speakers.Select(name => $"{name}:").ToArray();
        var before = "";
        foreach (var line in text.Split('\n'))
        {
            // Ends a Japanese entry.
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

    /// <summary>Japanese entries are stored in several lines: whether one of them was broken here. Older backlogs say no more.</summary>
    private static bool GoesOn(string line, string next) => JpLineBreaker.IsMostlyJapanese(line)
        && JpLineBreaker.BreakLines(line + next, Backlog.CharsPerLine).StartsWith($"{line}\n", StringComparison.Ordinal);
}
