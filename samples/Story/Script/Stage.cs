using Storvane.Player;
using Storvane.Player.Commands;

namespace Storvane.Samples.Story;

/// <summary>
/// What has happened on the stage. The player starts every step with an empty one, so the next step begins by showing, at once and
/// without motion, what this one has left.
/// </summary>
internal sealed class Stage
{
    private const string Everything = "everything", Presence = "presence", Position = "position";

    /// <summary>Commands with what they decide about an object or, without a name, about the whole stage.</summary>
    private readonly List<(string? Name, string Matter, Command Command)> _past = [];

    /// <summary>The moment at which the stage was last cleared.</summary>
    private int _cleared;

    /// <summary>The present moment, for <see cref="ReturnTo"/>.</summary>
    public int Now => _past.Count;

    /// <summary>What can be seen, in the order in which it came.</summary>
    public IEnumerable<string> Objects => _past.Where(past => past.Command is AddObject).Select(past => past.Name!)
        .Reverse().Distinct().Reverse().Where(Shows);

    public bool Shows(string name) => _past.FindLast(past => past.Name == name && past.Matter is Everything or Presence).Command
        is AddObject or ObjectTransition { outTransition: false };

    /// <summary>
    /// The objects that a command is about, but that the step hasn't got, or not since the stage was cleared. A transition brings back who was
    /// there before, and others can go to where they were.
    /// </summary>
    public IEnumerable<string> MissedBy(Command command)
    {
        var (name, target) = (Members.Text(command, "objectID"), Members.Text(command, "targetID"));
        if (command is not (AddObject or AIChat) && !Knows(name, command is ObjectTransition ? 0 : _cleared))
            yield return name!;
        if (!Knows(target, 0))
            yield return target!;
    }

    /// <summary>What an object is; null where conditions decide between several descriptions, or none has been named.</summary>
    public string? DescriptionOf(string name)
    {
        var added = _past.Where(past => past.Name == name).Select(past => past.Command).OfType<AddObject>().ToList();
        var possible = added.Skip(added.FindLastIndex(add => string.IsNullOrEmpty(add.condition))).Select(add => add.descriptionID).Distinct();
        return possible.ToList() is [var only] ? only : null;
    }

    public void Add(Command command)
    {
        if (MatterOf(command) is { } matter)
            _past.Add((Members.Text(command, "objectID"), matter, command));
    }

    /// <summary>Once everybody has been removed: what the player can't remove doesn't last longer than its step from here on.</summary>
    public void Clear()
    {
        _past.RemoveAll(past => IsEffect(past.Command));
        _cleared = Now;
    }

    /// <summary>An effect or a film of its own, which the player shows until the end of the step. A burst is over after a moment.</summary>
    public static bool IsEffect(Command command) => command is Video or Particles { path: not "effects/burst.json" };

    private bool Knows(string? name, int since) => name is null || _past.FindIndex(since, past => past.Name == name) >= 0;

    /// <summary>The commands that show the stage as it is now.</summary>
    public List<Command> Restore()
    {
        // From the last command to the first, because what happened later decides whether something earlier still matters.
        var kept = new List<Command>();
        var decided = new HashSet<(string?, string)>();
        var variables = new Dictionary<string, SetObjectVars>();
        var flips = new Dictionary<string, Command>();
        var watched = new HashSet<string>();
        foreach (var (name, matter, command) in _past.OrderBy(past => Decided(past.Command)).Reverse())
        {
            if (decided.Contains((name, Everything)))
                continue;
            switch (command)
            {
                case AddObject { condition: var condition }:
                    kept.Add(Members.AtOnce(command));
                    variables.Remove(name!);
                    flips.Remove(name!);
                    // With a condition, the object may still be what it was.
                    if (string.IsNullOrEmpty(condition))
                    {
                        decided.Add((name, Everything));
                        watched.Remove(name!);
                    }
                    break;
                case ObjectTransition { outTransition: false }:
                    decided.Add((name, Presence));
                    break;
                case RemoveObject or ObjectTransition:
                    if (!decided.Add((name, Presence)))
                        break;
                    kept.Add(new RemoveObject { objectID = name });
                    if (!watched.Contains(name!))
                        decided.Add((name, Everything));
                    break;
                case SetObjectVars set:
                    if (!variables.TryGetValue(name!, out var merged))
                        kept.Add(variables[name!] = merged = new SetObjectVars { objectID = name });
                    foreach (var (key, value) in set.variables)
                        merged.variables.TryAdd(key, value);
                    break;
                case FlipObject when flips.Remove(name!, out var back):
                    kept.Remove(back);
                    break;
                case FlipObject:
                    kept.Add(flips[name!] = Members.AtOnce(command));
                    break;
                case var _ when IsEffect(command) || decided.Add((name, matter)):
                    kept.Add(command is AnimateObject { animation: var motion }
                        ? new AnimateObject { objectID = name, animation = After(motion) }
                        : Members.AtOnce(command));
                    if (Members.Text(command, "targetID") is not { } target)
                        break;
                    // Something went to where the target was at this moment, so what had brought it there matters again.
                    decided.ExceptWith([(target, Everything), (target, Position)]);
                    flips.Remove(target);
                    watched.Add(target);
                    break;
            }
        }
        kept.Reverse();

        // Nothing needs to be known about those who have left, unless something went to where they were.
        var placed = new HashSet<string?> { null };
        return kept.FindAll(command =>
            command is AddObject add && placed.Add(add.objectID) || placed.Contains(Members.Text(command, "objectID")));
    }

    /// <summary>The commands that make the stage again what it was at an earlier moment.</summary>
    public List<Command> ReturnTo(int moment)
    {
        var earlier = new Stage();
        earlier._past.AddRange(_past.Take(moment));
        var before = earlier.Restore();
        var changes = _past.Skip(moment).ToList();
        var undone = changes.Where(change => !before.Exists(command => MatterOf(command) == change.Matter)).Select(change => Undo(change.Command));
        return changes.Count == 0 ? [] :
        [
            .. Objects.Select(name => new RemoveObject { objectID = name }), .. undone.OfType<Command>(),
            .. before.Where(command => !IsEffect(command))
        ];
    }

    private static Command? Undo(Command command) => command switch
    {
        MoveCamera or CameraFollow => new MoveCameraXY(),
        CameraColor color => new CameraColor { layers = color.layers },
        PlayBGM => new StopBGM(),
        PlayAmbient => new StopAmbient(),
        _ => null
    };

    /// <summary>
    /// When it is certain what a command leaves behind: at its end, except that a transition gives way to what happens meanwhile. As in the
    /// player, whoever goes to something else finds it at its end, followers come after whom they follow, and the camera last.
    /// </summary>
    private static float Decided(Command command)
    {
        var early = command switch
        {
            ObjectTransition => Members.Seconds(command),
            _ when Members.Text(command, "targetID") is null => 0.003f,
            MoveObject => 0.002f,
            FollowObject => 0.001f,
            _ => 0
        };
        // Sums of seconds aren't exact, and of two motions that end together the later one counts.
        return MathF.Round(command.startTime + Math.Max(0, Members.Seconds(command) - early), 3);
    }

    /// <summary>What a motion leaves behind when a new step begins: words and greetings aren't repeated.</summary>
    private static string? After(string? motion) => motion switch
    {
        "talk" or "wave" => "idle",
        "tell" => "look",
        "swear" => "raise",
        _ => motion
    };

    /// <summary>What a command decides, until another one decides it again; null when nothing of it stays.</summary>
    private static string? MatterOf(Command command) => command switch
    {
        AddObject => Everything,
        RemoveObject or ObjectTransition => Presence,
        MoveObject or FollowObject => Position,
        SetObjectVars => "variables",
        SetObjectColor => "colour",
        AnimateObject => "motion",
        FlipObject => "side",
        PushObjectFront => "depth",
        MoveCamera or CameraFollow => "camera",
        CameraColor { layers: { } layers } => "colour of " + string.Join(',', layers),
        PlayBGM or StopBGM => "music",
        PlayAmbient or StopAmbient => "ambience",
        Particles or Video => IsEffect(command) ? "effect" : null,
        Text or HideText or TextBoxLeftMargin or Expression or Jump or Condition => null,
        PlaySFX or PlayVoice or StopAllSFX or StopAllVoices or TransitionCommand or ShakeCamera or SetObjectClickable => null,
        InputCommand and not TextArrow => null,
        _ => throw new FormatException($"a script can’t use {command.GetType().Name}")
    };
}
