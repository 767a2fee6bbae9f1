namespace Storvane.Player;

/// <summary>Chooses what the slots of a DragonBones character show, and what it plays, by the variables of the scene object.</summary>
public sealed class DragonbonesVariantsNode : Node
{
    private readonly Description _description;
    private readonly TransformNode _root;

    private DragonbonesVariantsNode(Description description, TransformNode parent) : base(description.id) =>
        (_description, _root) = (description, parent.Root);

    public override void SetVariables(IReadOnlyDictionary<string, string> variables)
    {
        if (_root.FindNode(_description.dragonbonesID) is not DragonbonesNode character)
            return;
        foreach (var (slot, displays) in _description.slots ?? [])
            character.SetSlotDisplay(slot, FirstMatch(displays, variables));
        character.Play(FirstMatch(_description.animations, variables));
    }

    /// <summary>The order of the data decides between several that match.</summary>
    private static string? FirstMatch(Dictionary<string, Conditions?>? candidates, IReadOnlyDictionary<string, string> variables) =>
        candidates?.FirstOrDefault(candidate => candidate.Value?.Check(variables) ?? true).Key;

    public sealed class Description : NodeDescription, IChoice
    {
        public string? dragonbonesID;

        /// <summary>For each slot its displays, the preferred ones first.</summary>
        public Dictionary<string, Dictionary<string, Conditions?>?>? slots;

        /// <summary>The preferred ones first. When none matches, the character goes on as it does.</summary>
        public Dictionary<string, Conditions?>? animations;

        public bool? Knows(string variable, string value)
        {
            var candidates = (slots ?? []).Values.Append(animations).SelectMany(choice => choice ?? []).ToList();
            var tests = candidates.SelectMany(candidate => candidate.Value?.conditions ?? [])
                .Where(test => test?.name == variable).ToList();
            if (tests.Count == 0)
                return null;
            // What is shown otherwise may have no test, only a name.
            return tests.Exists(test => test!.values?.Contains(value) == true) || candidates.Exists(candidate => candidate.Key == value);
        }
    }

    /// <summary>Holds when all of its conditions do.</summary>
    public sealed class Conditions
    {
        public List<Condition?>? conditions;

        public bool Check(IReadOnlyDictionary<string, string> variables) =>
            conditions?.TrueForAll(condition => condition?.Check(variables) ?? true) ?? true;
    }

    /// <summary>Holds when a variable has one of some values, or has none of them.</summary>
    public sealed class Condition
    {
        public bool negative;
        public string? name;
        public List<string?>? values;

        public bool Check(IReadOnlyDictionary<string, string> variables) =>
            (name is not null && variables.TryGetValue(name, out var value) && values?.Contains(value) == true) != negative;
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        protected override Node Create(IResources resources, Description description, TransformNode parent) =>
            new DragonbonesVariantsNode(description, parent);
    }
}
