using Storvane.Player;
using Storvane.Player.Commands;

namespace Storvane.Samples.Story;

/// <summary>
/// What a step leaves on the stage. The player starts every step with an empty one, so the next step begins by
/// showing it again, at once and without motion.
/// </summary>
internal sealed class Stage
{
    private readonly List<(string Subject, string Aspect, Command Command)> _kept = [];

    public IEnumerable<string> Objects => _kept.Where(kept => kept.Command is AddObject).Select(kept => kept.Subject);

    public Stage Copy()
    {
        var copy = new Stage();
        copy._kept.AddRange(_kept);
        return copy;
    }

    public IEnumerable<Command> Restore() => _kept.Select(kept => AtOnce(kept.Command)).ToList();

    public void Remember(Command command)
    {
        switch (command)
        {
            case AddObject add:
                _kept.RemoveAll(kept => kept.Subject == add.objectID);
                Keep(add.objectID!, "place", command);
                break;
            case RemoveObject { objectID: var name }:
                _kept.RemoveAll(kept => kept.Subject == name);
                break;
            case ObjectTransition { outTransition: true, objectID: var name }:
                _kept.RemoveAll(kept => kept.Subject == name);
                break;
            case SetObjectVars { objectID: var name } set:
                var earlier = _kept.FirstOrDefault(kept => kept.Subject == name && kept.Aspect == "variables").Command as SetObjectVars;
                var all = new Dictionary<string, string>(earlier?.variables ?? []);
                foreach (var (key, value) in set.variables)
                    all[key] = value;
                Keep(name!, "variables", new SetObjectVars { objectID = name, variables = all });
                break;
            case FlipObject { objectID: var name }:
                if (_kept.RemoveAll(kept => kept.Subject == name && kept.Aspect == "flip") == 0)
                    Keep(name!, "flip", command);
                break;
            case MoveObject move:
                Keep(move.objectID!, "position", command);
                break;
            case SetObjectColor color:
                Keep(color.objectID!, "colour", command);
                break;
            case AnimateObject { objectID: var name } animate:
                Keep(name!, "animation", new AnimateObject { objectID = name, animation = After(animate.animation) });
                break;
            case MoveCamera:
                Keep("", "camera", command);
                break;
            case CameraColor color:
                Keep("", "colour of " + string.Join(',', color.layers ?? []), command);
                break;
            case PlayBGM or StopBGM:
                Keep("", "music", command);
                break;
            case PlayAmbient or StopAmbient:
                Keep("", "ambient", command);
                break;
        }
    }

    private void Keep(string subject, string aspect, Command command)
    {
        _kept.RemoveAll(kept => kept.Subject == subject && kept.Aspect == aspect);
        _kept.Add((subject, aspect, command));
    }

    /// <summary>What a motion leaves behind when a new step begins: words and greetings aren't repeated.</summary>
    private static string? After(string? motion) => motion switch
    {
        "talk" or "wave" => "idle",
        "tell" => "look",
        "swear" => "raise",
        _ => motion
    };

    private static Command AtOnce(Command command)
    {
        var copy = Members.Copy(command);
        copy.GetType().GetField("time")?.SetValue(copy, 0f);
        return copy;
    }
}
