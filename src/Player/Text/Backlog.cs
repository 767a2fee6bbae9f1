namespace Storvane.Player;

/// <summary>
/// Remembers the lines the reader has seen in an episode. The file leaves out those of the page that the last reported place is on: a
/// resumed story plays that page again, which records them anew.
/// </summary>
/// <param name="wrapLines">Breaks lines for the Japanese layout, which leaves their tags out.</param>
public sealed class Backlog(Engine engine, LocalStore store, bool wrapLines) : IModule
{
    /// <summary>Of the Japanese layout.</summary>
    internal const int CharsPerLine = 18;

    /// <summary>Marks text from the file: lower than the number of any page of this run.</summary>
    private const int StoredPage = -1;

    private readonly List<(int Page, string Text)> _entries = [];
    private string? _storagePath;

    /// <summary>
    /// The last line lies before the target of the running jump. The reader sees it only if no other line follows before the target.
    /// </summary>
    private bool _isPassed;

    public string GetText() => string.Concat(_entries.Select(entry => entry.Text));

    /// <summary>Continues the backlog stored for an episode. To be called before <see cref="Engine.Load"/>.</summary>
    public void Load(string path)
    {
        _storagePath = path;
        _entries.RemoveAll(IsFinished);
        _entries.Insert(0, (StoredPage, store.LoadString(path) ?? ""));
    }

    /// <summary>
    /// Stores the lines up to the place that was last reported to <see cref="IFlowListener"/>, during the report or any time later.
    /// </summary>
    public void Save()
    {
        if (_storagePath is not null)
            store.SaveString(_storagePath, string.Concat(_entries.Where(IsFinished).Select(entry => entry.Text)));
    }

    /// <summary>Forgets all lines. <see cref="Save"/> then empties the file too.</summary>
    public void Clear() => _entries.Clear();

    /// <summary>Never takes the command: another module shows the line.</summary>
    public bool Apply(CommandAnimator animator, Command command, IResources resources)
    {
        if (command is Commands.Text text)
            animator.AddEvent(null, text.startTime, late => Record(text, animator.IsPassing, late), kind: EventKind.Happens);
        return false;
    }

    public void BeginPage() => _isPassed = false;

    private bool IsFinished((int Page, string Text) entry) => entry.Page < engine.Page;

    private void Record(Commands.Text text, bool isPassing, float late)
    {
        var speaker = engine.InsertVariables(text.speaker);
        var line = engine.InsertVariables(text.text);
        if (!string.IsNullOrEmpty(speaker))
            line = $"{speaker}: {line}";

        // Entries that are broken into several lines are separated by an empty one.
        if (wrapLines)
            line = JpLineBreaker.BreakLines(new RichTextMarkup(line).GetPlainText(), CharsPerLine) + '\n';
        line += '\n';

        // Without typing, the same text again only keeps the line on the screen.
        if (text.disableTyping && $"\n{_entries.LastOrDefault().Text}".EndsWith($"\n{line}", StringComparison.Ordinal))
            return;

        if (isPassing && _isPassed)
            _entries.RemoveAt(_entries.Count - 1);
        _isPassed = isPassing && late > 0;
        _entries.Add((engine.Page, line));
    }
}
