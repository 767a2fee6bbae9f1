namespace Storvane.Player;

/// <summary>Rewrites commands of older script forms into those that modules know.</summary>
public static class LegacyCommandConverter
{
    /// <summary>
    /// Converts the commands of a step. An older line becomes two commands: a text at the start of its page, and a wait for the reader in
    /// its own place. Gaps in the script are left out.
    /// </summary>
    public static Command[] Convert(IEnumerable<Command?> script, string? nextStepID)
    {
        var commands = script.OfType<Command>().ToList();
        var page = 0;
        for (var i = 0; i < commands.Count; i++)
        {
            if (commands[i] is LegacyCommand legacy)
                commands[i] = legacy.LegacyFix();

            if (commands[i] is Commands.Content line)
            {
                var text = new Commands.Text { speaker = line.speaker, text = line.text, startTime = commands[page].startTime };
                commands.Insert(page, text);
                i++;
                var nextID = i + 1 < commands.Count ? commands[i + 1].id : nextStepID;
                commands[i] = new Commands.WaitInput { id = line.id, startTime = line.startTime, nextID = nextID };
            }
            if (commands[i] is InputCommand)
                page = i + 1;
        }
        return [.. commands];
    }
}
