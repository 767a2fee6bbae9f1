using System.Collections;
using System.Reflection;
using Storvane.Player.Commands;

namespace Storvane.Player.Tests;

/// <summary>
/// Writes a chapter with everything a story may hold: lines, questions, conditions, clocks, talks, things to tap, scenery that moves,
/// characters that change their clothes, and jumps that lead back or into the middle of a page.
/// </summary>
internal sealed class RandomChapter
{
    public const int Steps = 2;

    /// <summary>Every page has played to its end after this time (seconds).</summary>
    public const float PageTime = 4;

    /// <summary>The time limit of challenges: long enough to see the whole page first.</summary>
    public const float Clock = 2 * PageTime;

    private static readonly string[] Objects = ["cat", "dog", "hen"];
    private static readonly string[] Moods = ["glad", "sad"], Motions = ["", "jump", "rest", "bow"];
    private static readonly string[] Outfits = ["plain", "fine", "<variable x/>"];

    private readonly Random _random;
    private readonly List<Command> _commands = [];
    private readonly List<string> _pages = [];

    /// <summary>Only an earlier question leads on from these.</summary>
    private readonly HashSet<Command> _deadEnds = [];
    private readonly List<Action> _targets = [];
    private float _now, _sectionEnd;

    private RandomChapter(Random random) => _random = random;

    public static IReadOnlyList<string> Variables { get; } = ["x", "y"];

    public static Chapter Write(int seed)
    {
        var random = new Random(seed);
        return new Chapter
        {
            states = [.. Enumerable.Range(0, Steps).Select(step => new RandomChapter(random).WriteStep(step))],
        };
    }

    /// <summary>The script as text, for the message of a failed test.</summary>
    public static string Describe(Chapter chapter) => string.Join('\n',
        from step in chapter.states
        from command in step.commands
        select $"{command.id,-6} {command.startTime:0.0} {command.GetType().Name}{Fields(command)}");

    private static string Fields(Command command) => string.Concat(
        from field in command.GetType().GetFields(BindingFlags.Public | BindingFlags.Instance)
        where field.Name is not ("id" or "startTime")
        let value = field.GetValue(command)
        where value is not (null or 0f or false or "")
        let text = value is IDictionary map ? string.Join(",", map.Keys.Cast<string>().Select(key => $"{key}={map[key]}")) : value
        select $" {field.Name}={text}");

    private CommandState WriteStep(int number)
    {
        for (var page = 0; page < 7; page++)
        {
            _pages.Add($"{number}.{_commands.Count}");
            if (page == 0)
                foreach (var name in Objects)
                    Add(number, Place(name));
            for (var count = _random.Next(2, 6); count > 0; count--)
                Add(number, Change());
            End(number, page == 6);
        }
        _targets.ForEach(choose => choose());
        return new CommandState { id = $"{number}", commands = [.. _commands] };
    }

    /// <summary>What a page shows and counts.</summary>
    private Command Change()
    {
        var name = Any(Objects);

        // Objects only follow those before them in the list, because the end of a circle would depend on the length of the frames.
        var follower = _random.Next(1, Objects.Length);
        var (runs, leads) = (Objects[follower], Objects[_random.Next(follower)]);
        var time = One(3) ? 0 : _random.Next(1, 5) / 10f;
        if (One(4))
            _now += _random.Next(1, 4) / 10f;
        return _random.Next(25) switch
        {
            0 or 20 => Place(name),
            1 => new RemoveObject { objectID = name },
            2 => new MoveObjectXY { objectID = name, x = _random.Next(9), y = _random.Next(9), time = time, easing = Easing.EaseOutBack },
            3 => new MoveObjectID { objectID = runs, targetID = leads, time = time },
            4 => new FollowObject { objectID = runs, targetID = leads, time = time },
            5 => new ObjectTransition
            {
                objectID = name, time = time, outTransition = One(2),
                type = One(2) ? ObjectTransition.Type.Flip : ObjectTransition.Type.Fade,
            },
            6 => new SetObjectVars { objectID = name, variables = new() { ["expression"] = Any(Moods), ["sign"] = "<variable x/>" } },
            7 => new MoveCameraID { targetID = name, time = time },
            8 => new SetObjectColor { objectID = name, r = 0.5f, time = time },
            9 => new CameraColor { layers = ["all"], g = 0.5f, time = time },
            10 => new FlipObject { objectID = name },
            11 => new PushObjectFront { objectID = name },
            12 => new HideText(),
            21 or 22 => new SetObjectVars { objectID = name, variables = new() { ["outfit"] = Any(Outfits) } },
            23 or 24 => new AnimateObject { objectID = name, animation = Any(time > 0 ? Motions : Motions[..^1]), time = time },
            13 or 14 => Calculate(),
            _ => new Text
            {
                speaker = One(2) ? "Ann" : null, text = $"Line {_commands.Count}: <variable x/>", disableTyping = One(4),
            },
        };
    }

    private Expression Calculate() => new() { expression = $"{Any(Variables)}{(One(2) ? "++" : "--")}" };

    /// <summary>Every object has two descriptions.</summary>
    private AddObject Place(string name) => new()
    {
        objectID = name, descriptionID = One(3) ? $"other {name}" : name, condition = One(2) ? Condition() : null,
    };

    /// <summary>What the page leads to.</summary>
    private void End(int step, bool last)
    {
        // A question may stand under a dialog or a talk, and then only its answer leads on.
        var end = last ? 0 : _random.Next(1, 11);
        var asks = end is 1 or 2 or 3 && One(2);
        if (asks)
        {
            Ask(step);
            Add(step, Calculate());
        }
        switch (end)
        {
            case 0:
                Add(step, new ChapterEnd());
                break;
            case 1:
                Add(step, One(3) ? new Banner { image = "missing" } : new Popup());
                break;
            case 2:
                Add(step, Lead(new PopupYesNo(), (question, yes, no) => (question.nextYesID, question.nextNoID) = (yes, no)));
                break;
            case 3:
                Add(step, new AIYesNoChat { objectID = Any(Objects), response = Any(Variables) });
                break;
            case 4:
                Add(step, Lead(new Count { count = 1, time = Clock }, (clock, won, lost) => (clock.nextID, clock.failID) = (won, lost)));
                break;
            case 5:
                // Jumps that need no reader only lead forwards, so that they can't form an endless loop.
                var next = $"{step}.{_commands.Count + 1}";
                var fork = new Condition { condition = Condition(), nextID = next };
                _targets.Add(() => fork.elseID = _pages[^1]);
                Add(step, One(2) ? new Jump { nextID = next } : fork);
                break;
            case 6 or 7:
                var name = Any(Objects);
                Add(step, new AddObject { objectID = name, descriptionID = name });
                Add(step, Lead(new SetObjectClickable { objectID = name }, (thing, target, _) => thing.nextID = target));
                Add(step, One(2) ? new WaitInput() : Lead(new WaitInput(), (wait, target, _) => wait.nextID = target));
                break;
            case 8 or 9:
                Ask(step);
                if (One(2))
                {
                    // The story doesn't wait for an answer here, and an answer may lead to what comes anyway.
                    _now += 0.3f;
                    Add(step, Change());
                    Add(step, One(2) ? Calculate() : Change());
                    goto default;
                }
                Add(step, new WaitInput());
                break;
            default:
                Add(step, Lead(new WaitInput(), (wait, target, _) => wait.nextID = target));
                break;
        }
        if (asks)
        {
            Add(step, new WaitInput());
            _deadEnds.Add(_commands[^1]);
        }
    }

    private void Ask(int step)
    {
        for (var options = _random.Next(1, 4); options > 0; options--)
        {
            // One of them can be taken in any case.
            var condition = options > 1 && One(3) ? Condition() : null;
            var option = new Choice { text = $"Option {_commands.Count}", condition = condition };
            Add(step, Lead(option, (choice, target, _) => choice.nextID = target));
        }
    }

    /// <summary>Gives a command its targets once all of them are written.</summary>
    private T Lead<T>(T command, Action<T, string, string> lead) where T : Command
    {
        _targets.Add(() => lead(command, Target(command), Target(command)));
        return command;
    }

    /// <summary>Mostly onwards, or the story would never end.</summary>
    private string Target(Command from) => _random.Next(10) switch
    {
        0 => $"{_random.Next(Steps)}",
        1 => Any(_pages),
        2 => Any(_commands.Except(_deadEnds).ToList()).id!,
        3 => _commands.Except(_deadEnds).Skip(_commands.IndexOf(from) + 2).FirstOrDefault(_commands[^1]).id!,
        4 => _pages.FindLast(page => _commands.FindIndex(command => command.id == page) <= _commands.IndexOf(from))!,
        _ => _pages.Find(page => _commands.FindIndex(command => command.id == page) > _commands.IndexOf(from)) ?? $"{Steps - 1}",
    };

    private void Add(int step, Command command)
    {
        command.id = $"{step}.{_commands.Count}";
        command.startTime = _now;
        _commands.Add(command);
        var time = command is Count ? null : command.GetType().GetField("time")?.GetValue(command) as float?;
        _sectionEnd = Math.Max(_sectionEnd, _now + (time ?? 0));
        if (command is InputCommand and not Choice or Jump or Commands.Condition)
            _now = _sectionEnd;
    }

    private string Condition() => $"{Any(Variables)} > {_random.Next(3)}";

    private bool One(int outOf) => _random.Next(outOf) == 0;

    private T Any<T>(IReadOnlyList<T> all) => all[_random.Next(all.Count)];
}
