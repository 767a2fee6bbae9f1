namespace Storvane.Player;

/// <summary>
/// One of several subtrees, chosen by a variable of the scene object; a character's faces, for example. At run time it is a plain
/// group: each variant that was ever chosen stays below it, hidden.
/// </summary>
public static class VariantsNode
{
    public sealed class Description : NodeDescription, IChoice
    {
        /// <summary>The variable that chooses.</summary>
        public string? name;

        /// <summary>What to show for each of its values, exactly as written. Any other value shows nothing.</summary>
        public Dictionary<string, NodeDescription?>? values = [];

        public bool? Knows(string variable, string value) => variable == name ? values?.ContainsKey(value) == true : null;
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        public override IEnumerable<NodeDescription?>? ExpandChildren(
            Description description, IReadOnlyDictionary<string, string> variables) =>
            description.name is { } name && variables.TryGetValue(name, out var value) && !string.IsNullOrEmpty(value)
            && description.values?.TryGetValue(value, out var chosen) == true
                ? [chosen]
                : null;

        protected override Node Create(IResources resources, Description description, TransformNode parent) =>
            new TransformNode(description.id, parent);
    }
}
