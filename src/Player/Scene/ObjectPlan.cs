using Storvane.Player.Commands;

namespace Storvane.Player;

/// <summary>What a step of the story does with one object, known before it plays.</summary>
internal sealed class ObjectPlan(NodeKinds kinds, NodeDescription description, bool chats, IPreloader? preloader)
{
    /// <summary>The variable by which a chat shows its speaker's mood. Others may have values that show nothing.</summary>
    public const string Expression = "expression";

    /// <summary>Variables that get their values while the step plays, too late to load a picture: a chat picks any mood.</summary>
    private readonly HashSet<string> _open = chats ? [Expression] : [];

    private readonly Dictionary<string, string> _variables = [];
    private readonly List<SetObjectVars> _variableChanges = [];
    private readonly HashSet<int> _rids = [];

    /// <summary>The numbers of all nodes that the object may show in the step.</summary>
    public IReadOnlySet<int> Rids => _rids;

    public IReadOnlyList<SetObjectVars> VariableChanges => _variableChanges;

    /// <summary>
    /// Follows the objects of a step through its commands. With a preloader it also asks for all that they show on the way.
    /// </summary>
    public static Dictionary<string, ObjectPlan> MakeAll(Scene2D scene, IReadOnlyList<Command> commands, IPreloader? preloader)
    {
        var plans = new Dictionary<string, ObjectPlan>();
        var chatting = commands.OfType<AIChat>().Select(chat => chat.objectID).ToHashSet();
        foreach (var command in commands)
        {
            if (command is AddObject { objectID: { Length: > 0 } id } add)
            {
                var description = scene.Describe(add.descriptionID);
                var earlier = plans.GetValueOrDefault(id);
                plans[id] = new ObjectPlan(scene.Kinds, description, chatting.Contains(id), preloader);
                plans[id].Collect(description);
                // What it shows until it is placed anew belongs to the step, too.
                plans[id]._rids.UnionWith(earlier?._rids ?? []);
            }
            else if (command is SetObjectVars { objectID: { } changedId } change && plans.TryGetValue(changedId, out var plan))
            {
                plan.Change(change);
            }
        }
        return plans;
    }

    /// <summary>Asks for all that an object shows through these changes of its variables.</summary>
    public static void Preload(NodeKinds kinds, IPreloader preloader, NodeDescription description, IEnumerable<SetObjectVars> changes)
    {
        var plan = new ObjectPlan(kinds, description, false, preloader);
        plan.Collect(description);
        foreach (var change in changes)
            plan.Change(change);
    }

    private void Change(SetObjectVars change)
    {
        _variableChanges.Add(change);
        foreach (var (name, value) in change.variables ?? [])
        {
            if (value.Contains(StoryVariables.TagStart))
                _open.Add(name);
            _variables[name] = _open.Contains(name) ? "" : value;
        }
        Collect(description);
    }

    /// <summary>Notes what a part of the object shows with its variables as they are now, and all that the open ones may choose.</summary>
    private void Collect(NodeDescription? part)
    {
        kinds.PreloadNode(preloader, _rids, part, _variables);
        if (_open.Count == 0)
            return;
        var choices = kinds.Walk(part, _variables).OfType<VariantsNode.Description>()
            .Where(variants => variants.name is { } name && _open.Contains(name))
            .SelectMany(variants => variants.values?.Values ?? Enumerable.Empty<NodeDescription?>());
        foreach (var choice in choices)
            Collect(choice);
    }
}
