using System.Text;

namespace Storvane.Player;

/// <summary>
/// Remembers the lines the reader has seen in an episode. Only those of finished steps are stored: the present step plays again when the
/// story is resumed, and its lines come back with it.
/// </summary>
/// <param name="wrapLines">Breaks lines for the Japanese layout, which leaves their tags out.</param>
public sealed class Backlog(Engine engine, LocalStore store, bool wrapLines) : IModule
{
    private const int CharsPerLine = 18;

    private readonly StringBuilder _finished = new();
    private readonly StringBuilder _present = new();
    private string? _storagePath;
    private string? _lastText;

    public string GetText() => $"{_finished}{_present}";

    /// <summary>Goes on with the backlog stored for an episode.</summary>
    public void Load(string path)
    {
        _storagePath = path;
        _finished.Clear().Append(store.LoadString(path));
    }

    public void Save()
    {
        if (_storagePath is not null)
            store.SaveString(_storagePath, _finished.ToString());
    }

    public void Clear()
    {
        _finished.Clear();
        _present.Clear();
    }

    public void Preload(IReadOnlyList<Command> commands, IPreloader preloader)
    {
        _finished.Append(_present);
        _present.Clear();
    }

    public void BeginCommands(CommandAnimator animator, IReadOnlyList<Command> commands, IResources resources) => _present.Clear();

    /// <summary>Only listens: the command is still another module's.</summary>
    public bool Apply(CommandAnimator animator, Command command, IResources resources)
    {
        if (command is Commands.Text text)
            animator.AddEvent(null, text.startTime, _ => Record(text), kind: EventKind.Records);
        return false;
    }

    private void Record(Commands.Text text)
    {
        // A line that is shown again as it stands isn't a new one.
        if (text.disableTyping && text.text == _lastText)
            return;
        _lastText = text.text;

        var speaker = engine.InsertVariables(text.speaker);
        var line = engine.InsertVariables(text.text);
        if (!string.IsNullOrEmpty(speaker))
            line = $"{speaker}: {line}";
        if (wrapLines)
            line = JpLineBreaker.BreakLines(new TypewriterText(line).GetPlainText(), CharsPerLine);
        _present.Append(line).Append('\n');
    }
}
