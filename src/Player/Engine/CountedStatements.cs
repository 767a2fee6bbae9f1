namespace Storvane.Player;

/// <summary>
/// Knows which statements of the present step have run, each of which counts once. It notes them down among the story's variables, so that
/// a save knows them too and a resumed story counts none again.
/// </summary>
internal sealed class CountedStatements(StoryVariables variables)
{
    /// <summary>Holds the commands' ids. No script can name it.</summary>
    public const string Variable = "(counted)";

    private readonly HashSet<Command> _commands = [];

    /// <summary>False when the command's statement has run before.</summary>
    public bool Add(Command command)
    {
        var isNew = _commands.Add(command);
        if (isNew)
            Note();
        return isNew;
    }

    /// <summary>Begins a step, of which the variables may know something from a save.</summary>
    public void Begin(IEnumerable<Command> step)
    {
        var known = variables.Values.GetValueOrDefault(Variable, "").Split('\n');
        _commands.Clear();
        _commands.UnionWith(step.Where(command => !string.IsNullOrEmpty(command.id) && known.Contains(command.id)));
    }

    /// <summary>Writes the note, which is up to date unless it was forgotten.</summary>
    public void Note() => variables.Values[Variable] = string.Join('\n', _commands.Select(command => command.id));

    /// <summary>The step that begins next counts anew, even if it is the same.</summary>
    public void Forget() => variables.Values.Remove(Variable);
}
