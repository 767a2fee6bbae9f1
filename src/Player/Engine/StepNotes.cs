using System.Globalization;

namespace Storvane.Player;

/// <summary>
/// Remembers what has happened in the present step and can't be told from its script: which statements have counted, which conditions
/// held, which objects were tapped, which talks were held. The notes are kept among the story's variables, so that a save has them too and
/// a resumed story looks as it was left.
/// </summary>
internal sealed class StepNotes(StoryVariables variables)
{
    /// <summary>
    /// Holds a line for each note: the command's id and, after a tab, what is noted about it. The line without an id is for
    /// <see cref="Since"/>. No script can name this variable.
    /// </summary>
    public const string Variable = "(counted)";

    private readonly Dictionary<Command, string> _notes = [];

    /// <summary>What is noted about a command; null when there is nothing.</summary>
    public string? this[Command command]
    {
        get => _notes.GetValueOrDefault(command);
        set
        {
            if (value is null)
                _notes.Remove(command);
            else
                _notes[command] = value;
            Write();
        }
    }

    /// <summary>
    /// The moment of the step at which the present page began in the middle of a section; null when all of the section belongs to the page.
    /// </summary>
    public int? Since { get; private set; }

    /// <summary>Notes that a command has done what it does only once. False when it had before.</summary>
    public bool Add(Command command)
    {
        var isNew = this[command] is null;
        if (isNew)
            this[command] = "";
        return isNew;
    }

    /// <summary>Begins a step, of which the variables may know something from a save.</summary>
    public void Begin(IEnumerable<Command> step)
    {
        var known = variables.Values.GetValueOrDefault(Variable, "").Split('\n').Select(line => line.Split('\t', 2))
            .ToLookup(line => line[0], line => line.ElementAtOrDefault(1) ?? "");
        _notes.Clear();
        foreach (var command in step)
            if (!string.IsNullOrEmpty(command.id) && known.Contains(command.id))
                _notes[command] = known[command.id].First();
        Since = int.TryParse(known[""].FirstOrDefault(), CultureInfo.InvariantCulture, out var since) ? since : null;
    }

    /// <summary>Begins a page of the same step.</summary>
    public void BeginPage(int? since)
    {
        Since = since;
        Write();
    }

    /// <summary>The step that begins next knows nothing, even if it is the same.</summary>
    public void Forget() => variables.Values.Remove(Variable);

    private void Write()
    {
        var lines = _notes.Select(note => note.Value == "" ? note.Key.id : $"{note.Key.id}\t{note.Value.ReplaceLineEndings(" ")}");
        if (Since is { } since)
            lines = lines.Append(string.Create(CultureInfo.InvariantCulture, $"\t{since}"));
        variables.Values[Variable] = string.Join('\n', lines);
    }
}
