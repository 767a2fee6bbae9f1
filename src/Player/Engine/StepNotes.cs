using System.Globalization;

namespace Storvane.Player;

/// <summary>
/// Remembers what has happened in the present step and can't be derived from its script: which statements have run, which conditions held,
/// which objects were tapped, which talks were held. The notes are one of the story's variables, so that saves contain them and a resumed
/// story looks as it was left.
/// </summary>
internal sealed class StepNotes(StoryVariables variables)
{
    /// <summary>
    /// Has a line for each note: the command's id and, after a tab, what is noted about it. Of the lines without an id, one holds
    /// <see cref="Since"/> and one, after a further tab, <see cref="Scene"/>. Scripts can't use a variable with this name.
    /// </summary>
    public const string Variable = "(counted)";

    private readonly Dictionary<Command, string> _notes = [];
    private IReadOnlyList<Command> _step = [];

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
    /// The time (ms) at which the present page began, if that was in the middle of a section; null when it began with the section.
    /// </summary>
    public int? Since { get; private set; }

    /// <summary>What the scene had to know when the step's timeline last began, in its own words.</summary>
    public string? Scene { get; private set; }

    /// <summary>All notes as saves hold them.</summary>
    public string Text
    {
        get => variables.Values.GetValueOrDefault(Variable, "");
        set
        {
            Keep(value);
            Begin(_step);
        }
    }

    /// <summary>Notes that a command has run that may run only once. False when it had run before.</summary>
    public bool Add(Command command)
    {
        var isNew = this[command] is null;
        if (isNew)
            this[command] = "";
        return isNew;
    }

    /// <summary>Begins a step. Its notes are in the variables: those of the step before are gone, those of a save are there.</summary>
    public void Begin(IReadOnlyList<Command> step)
    {
        var known = Text.Split('\n').Select(line => line.Split('\t', 2))
            .ToLookup(line => line[0], line => line.ElementAtOrDefault(1) ?? "");
        _step = step;
        _notes.Clear();
        foreach (var command in step)
            if (!string.IsNullOrEmpty(command.id) && known.Contains(command.id))
                _notes[command] = known[command.id].First();
        Since = int.TryParse(known[""].FirstOrDefault(), CultureInfo.InvariantCulture, out var since) ? since : null;
        Scene = known[""].FirstOrDefault(note => note.StartsWith('\t'))?[1..];
    }

    /// <summary>Forgets those of the open options that are over.</summary>
    public void EndQuestion(Predicate<Commands.Choice> isOver) => Remove(command => command is Commands.Choice option && isOver(option));

    /// <summary>Begins a page of the same step.</summary>
    public void BeginPage(int? since)
    {
        Since = since;
        Write();
    }

    /// <summary>Prepares for the timeline to begin again: conditions are tested anew, and all can be tapped again.</summary>
    public void BeginScene(string? scene)
    {
        Scene = scene;
        Remove(command => command is Commands.AddObject or Commands.SetObjectVars or Commands.SetObjectClickable);
    }

    /// <summary>Lets the next step begin without notes about commands, even if it is the same one again.</summary>
    public void Forget()
    {
        _notes.Clear();
        BeginPage(null);
    }

    private void Remove(Func<Command, bool> outdated)
    {
        foreach (var command in _notes.Keys.Where(outdated).ToArray())
            _notes.Remove(command);
        Write();
    }

    private void Write()
    {
        var lines = _notes.Select(note => note.Value == "" ? note.Key.id : $"{note.Key.id}\t{note.Value.ReplaceLineEndings(" ")}");
        if (Since is { } since)
            lines = lines.Append(string.Create(CultureInfo.InvariantCulture, $"\t{since}"));
        if (Scene is not null)
            lines = lines.Append($"\t\t{Scene}");
        Keep(string.Join('\n', lines));
    }

    private void Keep(string text)
    {
        if (text == "")
            variables.Values.Remove(Variable);
        else
            variables.Values[Variable] = text;
    }
}
