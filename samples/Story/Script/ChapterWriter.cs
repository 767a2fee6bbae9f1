using Storvane.Player;
using Storvane.Player.Commands;

namespace Storvane.Samples.Story;

/// <summary>
/// Puts commands into steps and pages, so that the story waits where the reader has something to do, goes on everywhere else, and keeps
/// its stage. Steps have names such as "stop", pages such as "stop/bell".
/// </summary>
internal sealed class ChapterWriter
{
    private readonly Dictionary<string, Stage> _stages = [];
    private readonly List<CommandState> _steps = [];
    private readonly List<Command> _commands = [];
    private readonly HashSet<string> _places = [];

    /// <summary>Where the story leads, and from where: the line, the step with the number of the command in it, and the moment on the stage.</summary>
    private readonly List<(string Place, int Line, string Step, int Command, int Moment)> _leads = [];

    private Stage _stage = new();
    private string? _step;
    private string? _page;
    private int _restored;
    private float _now, _sectionEnd;

    /// <summary>The line of the script that is being read.</summary>
    public int Line { get; set; }

    /// <summary>What can hardly be meant as it is written, with its line.</summary>
    public List<(int Line, string Text)> Doubts { get; } = [];

    /// <summary>What has been written of the present section, the latest first.</summary>
    private IEnumerable<Command> Section => _commands.AsEnumerable().Reverse().TakeWhile(command => !EndsSection(command));

    /// <summary>The options that wait for an answer, also under a dialog or a talk.</summary>
    private IEnumerable<Choice> Question =>
        _commands.AsEnumerable().Reverse().TakeWhile(command => !EndsSection(command) || IsDialog(command)).OfType<Choice>();

    /// <summary>Whether the story gets from what has been written to what comes next. Behind dialogs and talks it goes on when they are over.</summary>
    private bool GoesOn => _commands.LastOrDefault() is not { } last || !EndsSection(last) || IsDialog(last) || Members.IsOpen(last);

    /// <summary>Names the next command, unless the script does.</summary>
    private string NextId => $"{_step}/{_commands.Count}";

    /// <param name="after">The step whose stage this one goes on from, if it isn't the nearest that leads here.</param>
    public void BeginStep(string name, string? after = null)
    {
        if (name.Contains('/'))
            throw new FormatException("the name of a step has no “/”");
        if (!_places.Add(name))
            throw new FormatException($"there already is a step “{name}”");

        EndStep(name);
        _step = name;
        (_now, _sectionEnd) = (0, 0);
        var earlier = (after ?? _leads.FindLast(lead => lead.Place == name).Step) is { } way ? _stages.GetValueOrDefault(way) : _stage;
        var restored = (earlier ?? _stage).Restore();
        _stage = new Stage();
        restored.ForEach(Add);
        _restored = restored.Count;
        if (earlier is null)
            throw new FormatException($"there is no step “{after}” above this one");
    }

    public void BeginPage(string name)
    {
        if (_step is null)
            throw new FormatException("a page lies inside a step");
        if (name.Contains(' ') || name.Contains('/') || int.TryParse(name, out _))
            throw new FormatException("the name of a page is one word and no number");
        var page = $"{_step}/{name}";
        if (!_places.Add(page))
            throw new FormatException($"there already is a page “{page}”");
        EndQuestion();
        if (_page is not null)
            Put(new Command()); // A page may have two names.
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

    /// <summary>What an object on the stage is; null where that isn't certain.</summary>
    public string? DescriptionOf(string name) => _stage.DescriptionOf(name);

    public void Pass(float seconds) => _now += seconds;

    /// <summary>Lets a speaker who is on the stage talk, unless the script has just given them another motion.</summary>
    public void MoveMouth(string speaker)
    {
        var moves = _commands.AsEnumerable().Reverse().TakeWhile(command => command is not WaitInput).OfType<AnimateObject>()
            .Any(motion => motion.objectID == speaker && motion.animation != "idle");
        if (!moves && _stage.Shows(speaker))
            Put(new AnimateObject { objectID = speaker, animation = "talk" });
    }

    /// <summary>Effects and films of their own last as long as their step, so those of the steps before don’t begin again in this one.</summary>
    public void Clear()
    {
        RefuseEffects(_restored);
        for (var i = 0; i < _restored; i++)
            if (Stage.IsEffect(_commands[i]))
                _commands[i] = new Command { id = _commands[i].id };
        _stage.Objects.ToList().ForEach(name => Add(new RemoveObject { objectID = name }));
        _stage.Clear();
    }

    public void Add(Command command)
    {
        if (_step is null)
            BeginStep("beginning");
        foreach (var name in _stage.MissedBy(command))
            Doubts.Add((Line, $"“{name}” isn’t on the stage: AddObject brings it there"));
        _stage.Add(command);
        Put(command);
    }

    public CommandState[] Finish()
    {
        EndStep(next: null);
        if (_steps.Count == 0)
            Doubts.Add((1, "nothing happens in this chapter"));
        foreach (var (place, line, step, _, _) in _leads)
        {
            if (!_places.Contains(place))
                Doubts.Add((line, _places.Contains($"{step}/{place}")
                    ? $"the full name of this page is “{step}/{place}”" : $"there is no step “{place}”"));
            else if (place.Contains('/') && !place.StartsWith(step + "/", StringComparison.Ordinal))
                Doubts.Add((line, $"“{place}” lies inside another step, which can only be entered at its beginning"));
        }
        return [.. _steps];
    }

    /// <summary>What leads nowhere else leads to the next step or, after the last one, to the end of the chapter.</summary>
    private void EndStep(string? next)
    {
        if (_step is null)
            return;
        EndQuestion();
        if (next is not null && _page is null && _commands.LastOrDefault() is { } last && Members.IsOpen(last))
        {
            Members.LeadTo(last, next);
            _leads.Add((next, Line, _step, _commands.Count, _stage.Now));
        }
        else if (_page is not null || GoesOn)
        {
            _now = Math.Max(_now, _sectionEnd);
            Put(next is null ? new ChapterEnd() : new Jump { nextID = next });
        }
        _stages[_step] = _stage;
        _steps.Add(new CommandState { id = _step, commands = [.. _commands] });
        _commands.Clear();
    }

    private void RefuseEffects(int since)
    {
        if (_commands.Skip(since).Any(Stage.IsEffect))
            throw new FormatException("an effect or a film ends only with its step, so a new step has to begin here");
    }

    /// <summary>
    /// Lets the story wait where the reader has to choose or to tap something. Any tap leads on only if none of the options is offered.
    /// </summary>
    private void EndQuestion()
    {
        var isTapped = Section.Any(command => command is SetObjectClickable);
        if (isTapped || Question.Any())
            Put(new WaitInput { nextID = isTapped ? "" : null });
    }

    /// <summary>A line that the reader has left behind goes with its picture if the next one comes later.</summary>
    private void HideLastLine()
    {
        if (Section.LastOrDefault() is { startTime: var change } && change < _now && !Section.Any(command => command is Text)
            && _commands.FindLast(command => command is Text or HideText) is Text)
            _commands.Add(new HideText { id = NextId, startTime = change });
    }

    private void Put(Command command)
    {
        // Effects and a time limit may go on under an open question, but no further line.
        if (command is Text && Section.Any(earlier => earlier is Choice))
            EndQuestion();
        if (command is Text or PopupYesNo || IsDialog(command))
            HideLastLine();
        // After a dialog or a talk a line may stand beside the options, but no tap leads on from it.
        if (command is WaitInput { nextID: null } wait && Question.Any(option => option.condition is null))
            wait.nextID = "";
        _leads.AddRange(Members.TargetsOf(command).Select(place => (place, Line, _step!, _commands.Count, _stage.Now)));
        command.id = _page ?? NextId;
        command.startTime = _now;
        if (_page is null && !GoesOn)
            Doubts.Add((Line, "the story never gets here: a page that something leads to begins with its name"));
        if (_commands.LastOrDefault() is { } last)
            Members.LeadTo(last, command.id);
        _page = null;
        _commands.Add(command);

        _sectionEnd = Math.Max(_sectionEnd, _now + Members.Seconds(command));
        if (EndsSection(command))
            _now = _sectionEnd; // The next section starts where the latest motion ends.
    }

    /// <summary>When these are over, the story goes on by itself.</summary>
    private static bool IsDialog(Command command) => command is Popup or Banner or AIChat;

    /// <summary>Whether the timeline stops behind a command until something leads on.</summary>
    private static bool EndsSection(Command command) => command is InputCommand and not Choice or Jump or Condition;
}
