namespace Storvane.Player;

/// <summary>Chooses what the slots of a DragonBones character show by a list of tags, each time it starts to show.</summary>
public sealed class DragonbonesTagsNode : Node
{
    /// <summary>Tags before the first key belong to slots that begin with this.</summary>
    private const string FirstKey = "tag";

    private readonly Description _description;
    private readonly TransformNode _root;

    private DragonbonesTagsNode(Description description, TransformNode parent) : base(description.id)
    {
        (_description, _root) = (description, parent.Root);
        SetVisible(true);
    }

    public override void SetVisible(bool visible)
    {
        if (!visible || FindTarget() is not { } target || target.GetSlotDisplays() is not { } slots)
            return;

        var groups = ReadTags(_description.tags);
        foreach (var (slot, displays) in slots)
        {
            // Of several keys that a slot begins with, the last one decides.
            if (_description.ignoreSlots?.Contains(slot) != true
                && groups.FindLast(group => slot.StartsWith(group.Key, StringComparison.Ordinal)) is { } group)
                target.SetSlotDisplay(slot, displays.FirstOrDefault(display => group.Values.Exists(display.Contains)));
        }
    }

    /// <summary>
    /// Reads "smile,hair:long,short,eyes:": tags, of which some open a group with a key that goes on until the next key.
    /// Groups are in the order of their first tag.
    /// </summary>
    internal static List<TagGroup> ReadTags(string? tags)
    {
        var groups = new List<TagGroup>();
        var key = FirstKey;
        foreach (var tag in (tags ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            var colon = tag.IndexOf(':');
            if (colon == 0)
                continue;
            if (colon > 0)
                key = tag[..colon];

            var group = groups.Find(group => group.Key == key);
            if (group is null)
                groups.Add(group = new TagGroup(key, []));
            if (colon < tag.Length - 1)
                group.Values.Add(tag[(colon + 1)..]);
        }
        return groups;
    }

    /// <summary>Searched for every time, since a later step of the story may have built the character anew.</summary>
    private DragonbonesNode? FindTarget() =>
        _description.dragonbonesID is { } id ? _root.FindNode(id) as DragonbonesNode : FindFirst(_root);

    private static DragonbonesNode? FindFirst(TransformNode group) => group.Children
        .Select(child => child as DragonbonesNode ?? (child is TransformNode below ? FindFirst(below) : null))
        .FirstOrDefault(found => found is not null);

    /// <summary>Slots that begin with the key show the first of their displays that contains one of the values.</summary>
    internal sealed record TagGroup(string Key, List<string> Values);

    public sealed class Description : NodeDescription
    {
        /// <summary>Null for the first character of the scene object.</summary>
        public string? dragonbonesID;
        public string? tags;

        /// <summary>Slots that keep what they show.</summary>
        public List<string>? ignoreSlots;
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        protected override Node Create(IResources resources, Description description, TransformNode parent) =>
            new DragonbonesTagsNode(description, parent);
    }
}
