using Storvane.Host;
using Storvane.Player;
using Storvane.Player.Commands;

namespace Storvane.Samples.Story;

/// <summary>
/// Turns a chapter written as text into the chapter that the player plays, in one of its languages.
/// <code>
/// == stop                          a step; "== stop after tram" goes on from the stage of that step
/// > It rained.                     narration, then a wait for the reader
/// Mira: Last tram.                 a line with its speaker
/// | Последний трамвай.             the line above in the second language, the next one in the third
/// ~ Dear Tomo,/ come home.         words that appear on the written page, with its lines apart
/// * Get on -> tram                 an option and the step that it leads to; 'if "coins>1"' and "for ruby-key" may follow
/// -- bell                          begins a page that "stop/bell" leads to, from inside the step "stop"
/// Jump tram                        goes on at another step
/// Expression coins=coins+1         keeps a number; name="Mira" keeps a text, which &lt;variable name/> shows in any line
/// Condition "coins>1" tram stop    goes on at one of two steps; without the second, what follows is read
/// +0.5                             half a second passes before what follows
/// PlaySFX sounds/bell.wav          any command by its name: words fill its texts in order, others are set as in fadeTime=2
/// Clear                            removes everything from the stage
/// </code>
/// A step shows again what the step before it left on the stage, and asks again whether the conditions of its objects hold. What isn't
/// led elsewhere goes on with the next step, the last one with the end of the chapter.
/// </summary>
internal sealed class ScriptReader
{
    /// <summary>How many lines of writing the letter's page has room for.</summary>
    public const int LinesOnPage = 13;

    private readonly string _chapter;
    private readonly int _language;
    private readonly IReadOnlySet<string>? _content;
    private readonly List<string> _mistakes = [];

    /// <summary>Mistakes that may only follow from others.</summary>
    private readonly List<string> _consequences = [];

    private readonly Dictionary<string, Stage> _stages = [];
    private readonly List<CommandState> _steps = [];
    private readonly List<Command> _commands = [];

    /// <summary>The names of steps and pages.</summary>
    private readonly HashSet<string> _places = [];

    /// <summary>Where the script leads, and from where: the line, the step with the number of the command in it, and the moment on the stage.</summary>
    private readonly List<(string Place, int Line, string Step, int Command, int Moment)> _leads = [];

    private Stage _stage = new();
    private string? _step;
    private string? _page;
    private int _line;
    private int _restored;
    private int _written;
    private float _now, _sectionEnd;

    private ScriptReader(string chapter, int language, IReadOnlySet<string>? content) =>
        (_chapter, _language, _content) = (chapter, language, content);

    /// <param name="language">0 for the language of the lines, 1 and more for their translations in order.</param>
    /// <param name="content">The descriptions and files that there are; null if that isn't known.</param>
    /// <exception cref="ScriptException">The script has mistakes.</exception>
    public static Chapter Read(string id, string script, int language, IReadOnlySet<string>? content = null)
    {
        var reader = new ScriptReader(id, language, content);
        var lines = script.Split('\n').Select((text, index) => (Text: text.Trim(), Number: index + 1))
            .Where(line => line.Text.Length > 0 && line.Text[0] != '#').ToArray();
        for (var i = 0; i < lines.Length;)
        {
            var translations = lines.Skip(i + 1).TakeWhile(line => line.Text[0] == '|').Select(line => line.Text[1..].Trim()).ToArray();
            reader._line = lines[i].Number;
            try
            {
                reader.Read(lines[i].Text, reader.Choose(translations));
            }
            catch (FormatException mistake)
            {
                reader._mistakes.Add(reader.Locate(mistake.Message));
            }
            i += 1 + translations.Length;
        }
        return reader.Finish();
    }

    private Chapter Finish()
    {
        EndStep(next: null);
        foreach (var (place, line, step, _, _) in _leads)
        {
            if (!_places.Contains(place))
                _consequences.Add(Locate(_places.Contains($"{step}/{place}")
                    ? $"the full name of this page is “{step}/{place}”" : $"there is no step “{place}”", line));
            else if (place.Contains('/') && !place.StartsWith(step + "/", StringComparison.Ordinal))
                _consequences.Add(Locate($"“{place}” lies inside another step, which can only be entered at its beginning", line));
        }
        var mistakes = _mistakes.Count > 0 ? _mistakes : _consequences;
        return mistakes.Count == 0 ? new Chapter { id = _chapter, states = [.. _steps] } : throw new ScriptException(mistakes);
    }

    /// <summary>What has been written of the present section, the latest first.</summary>
    private IEnumerable<Command> Section => _commands.AsEnumerable().Reverse().TakeWhile(command => !EndsSection(command));

    /// <summary>Whether the story gets from what has been written to what comes next. Behind dialogs and talks it goes on when they are over.</summary>
    private bool GoesOn => _commands.LastOrDefault() is not { } last || !EndsSection(last) || last is Popup or Banner or AIChat || Members.IsOpen(last);

    /// <summary>Names the next command, unless the script does.</summary>
    private string NextId => $"{_step}/{_commands.Count}";

    private string Locate(string message, int? line = null) => $"{_chapter}.story, line {line ?? _line}: {message}";

    /// <summary>The translation to read; null where the line stays as it is.</summary>
    private string? Choose(string[] translations)
    {
        if (translations.Length >= Languages.All.Length)
            throw new FormatException($"there are {translations.Length} translations, but only {Languages.All.Length - 1} more languages");
        if (_language == 0 || translations.Length == 0)
            return null;
        if (translations.ElementAtOrDefault(_language - 1) is { Length: > 0 } translation)
            return Words.KeepTogether(translation);
        Log.Warn(Locate($"there is no translation for {Languages.All[_language].Title}, so the line stays as it is"));
        return null;
    }

    private void Read(string line, string? translation)
    {
        if (line.StartsWith("== ", StringComparison.Ordinal))
        {
            BeginStep(line[3..]);
            return;
        }
        if (_step is null)
            BeginStep("beginning");

        if (line.StartsWith("-- ", StringComparison.Ordinal))
            NamePage(line[3..].Trim());
        else if (line.StartsWith('>'))
            Say("", translation ?? line[1..].Trim());
        else if (line.StartsWith('~'))
            Write(translation ?? line[1..].Trim());
        else if (line.StartsWith('*'))
            Offer(line[1..], translation);
        else if (line.StartsWith('+'))
            _now += Words.Number(line[1..]);
        else if (line == "Clear")
            Clear();
        else if (Words.Speaker(line) is { } speaker)
        {
            MoveMouth(speaker.ToLowerInvariant());
            Say(translation is null ? speaker : Words.Speaker(translation) ?? speaker, Words.AfterSpeaker(translation ?? line));
        }
        else
            Add(CommandLine.Read(line, translation));
    }

    private void BeginStep(string names)
    {
        var words = names.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words is not ([_] or [_, "after", _]) || words[0].Contains('/'))
            throw new FormatException("the name of a step is one word, after which only “after” and another step may follow");
        if (!_places.Add(words[0]))
            throw new FormatException($"there already is a step “{words[0]}”");

        EndStep(words[0]);
        _step = words[0];
        if (words.Length > 1 && !_stages.TryGetValue(words[2], out _stage!))
            throw new FormatException($"there is no step “{words[2]}” above this one");
        (_now, _sectionEnd, _written) = (0, 0, 0);
        var restored = _stage.Restore();
        _stage = new Stage();
        restored.ForEach(Add);
        _restored = restored.Count;
    }

    /// <summary>What leads nowhere else leads to the next step or, after the last one, to the end of the chapter.</summary>
    private void EndStep(string? next)
    {
        if (_step is null)
            return;
        EndQuestion();
        if (next is not null && _page is null && _commands.LastOrDefault() is { } last && Members.IsOpen(last))
            Members.LeadTo(last, next);
        else if (_page is not null || GoesOn)
        {
            _now = Math.Max(_now, _sectionEnd);
            Put(next is null ? new ChapterEnd() : new Jump { nextID = next });
        }
        _stages[_step] = _stage;
        _steps.Add(new CommandState { id = _step, commands = [.. _commands] });
        _commands.Clear();
    }

    private void NamePage(string name)
    {
        if (name.Contains(' ') || name.Contains('/') || int.TryParse(name, out _))
            throw new FormatException("the name of a page is one word and no number");
        var page = $"{_step}/{name}";
        if (!_places.Add(page))
            throw new FormatException($"there already is a page “{page}”");
        EndQuestion();
        _page = page;

        // The player passes all pages that lie between. The reader hasn't been there, so nothing of them may show here.
        var way = _leads.Find(lead => lead.Place == page);
        if (way.Place is null || _commands.Skip(way.Command).Count(EndsSection) < 2)
            return;
        var isMeeting = GoesOn;
        Add(new HideText());
        if (isMeeting)
            return;
        RefuseEffects(way.Command);
        _stage.ReturnTo(way.Moment).ForEach(Add);
    }

    private void Say(string speaker, string text)
    {
        Add(new Text { speaker = speaker, text = text });
        Add(new WaitInput());
    }

    /// <summary>Writes on the page in the scene. The text box stays hidden, but gets the words for the backlog.</summary>
    private void Write(string words)
    {
        var lines = Words.Lines(words);
        if (_written + lines.Length > LinesOnPage)
            throw new FormatException($"the page has no room for more than {LinesOnPage} lines, those between the paragraphs included");
        Add(new Blend { time = 0.8f });
        Add(new SetObjectVars { objectID = "page", variables = lines.ToDictionary(_ => $"line {++_written}", line => line.Trim()) });
        Add(new Text { text = $"<i>{string.Concat(lines)}</i>", disableTyping = true });
        Add(new HideText());
        Add(new WaitInput());
        _written++;
    }

    /// <summary>Lets a speaker who is on the stage talk, unless the script has just given them another motion.</summary>
    private void MoveMouth(string speaker)
    {
        var moves = _commands.AsEnumerable().Reverse().TakeWhile(command => command is not WaitInput).OfType<AnimateObject>()
            .Any(motion => motion.objectID == speaker && motion.animation != "idle");
        if (!moves && _stage.Shows(speaker))
            Put(new AnimateObject { objectID = speaker, animation = "talk" });
    }

    private void Offer(string line, string? translation)
    {
        var parts = line.Split("->", 2, StringSplitOptions.TrimEntries);
        if (parts.Length < 2 || parts[1].Length == 0)
            throw new FormatException("an option needs “->” and the step to which it leads");
        var rest = Words.Split(parts[1]);
        var choice = new Choice { text = translation ?? parts[0], nextID = rest[0] };
        for (var i = 1; i < rest.Count; i += 2)
        {
            if (rest[i] is not ("if" or "for") || i + 1 == rest.Count)
                throw new FormatException($"“{rest[i]}” isn’t clear: after its step, an option has “if” and a condition in quotes, or “for” and a key");
            if (rest[i] == "if")
                choice.condition = Words.Unquote(rest[i + 1]);
            else
                choice.purchaseID = Words.Unquote(rest[i + 1]);
        }
        Add(choice);
    }

    /// <summary>Effects and films of their own last as long as their step, so those of the steps before don’t begin again in this one.</summary>
    private void Clear()
    {
        RefuseEffects(_restored);
        for (var i = 0; i < _restored; i++)
            if (Stage.IsEffect(_commands[i]))
                _commands[i] = new Command { id = _commands[i].id };
        _stage.EndEffects();
        _stage.Objects.ToList().ForEach(name => Add(new RemoveObject { objectID = name }));
    }

    private void RefuseEffects(int since)
    {
        if (_commands.Skip(since).Any(Stage.IsEffect))
            throw new FormatException("an effect or a film ends only with its step, so a new step has to begin here");
    }

    private void Add(Command command)
    {
        if (_content is not null && Members.ContentOf(command).FirstOrDefault(name => !_content.Contains(name)) is { } unknown)
            throw new FormatException($"the story has no “{unknown}”");
        foreach (var name in _stage.MissedBy(command))
            _consequences.Add(Locate($"“{name}” isn’t on the stage: AddObject brings it there"));
        _stage.Add(command);
        Put(command);
    }

    /// <summary>
    /// Lets the story wait where the reader has to choose or to tap something. Any tap leads on only if none of the options is offered.
    /// </summary>
    private void EndQuestion()
    {
        if (Section.Any(command => command is Choice or SetObjectClickable))
            Put(new WaitInput { nextID = Section.Any(command => command is Choice { condition: null } or SetObjectClickable) ? "" : null });
    }

    private void Put(Command command)
    {
        // Effects and a time limit may go on under an open question, but no further line.
        if (command is Text && Section.Any(earlier => earlier is Choice))
            EndQuestion();
        _leads.AddRange(Members.TargetsOf(command).Select(place => (place, _line, _step!, _commands.Count, _stage.Now)));
        command.id = _page ?? NextId;
        command.startTime = _now;
        if (_page is null && !GoesOn)
            _consequences.Add(Locate("the story never gets here: a page that something leads to begins with its name"));
        if (_commands.LastOrDefault() is { } last)
            Members.LeadTo(last, command.id);
        _page = null;
        _commands.Add(command);

        _sectionEnd = Math.Max(_sectionEnd, _now + Members.Seconds(command));
        if (EndsSection(command))
            _now = _sectionEnd; // The next section starts where the latest motion ends.
    }

    /// <summary>Whether the timeline stops behind a command until something leads on.</summary>
    private static bool EndsSection(Command command) => command is InputCommand and not Choice or Jump or Condition;
}
