/*
 * Applies a skin through SpineNode.SetSkin each time the node goes from hidden to shown, the first
 * time during construction. When the id finds no SpineNode, nothing happens.
 */
namespace Storvane.Player;

/// <summary>Dresses a Spine character of the same scene object in another of its skins.</summary>
public sealed class SpineSkinNode : TriggerNode
{
    private readonly Description _description;

    private SpineSkinNode(Description description, TransformNode parent) : base(description.id, parent)
    {
        // Must be set before SetVisible, which runs Act at once, and Act reads it.
        _description = description;
        SetVisible(true);
    }

    protected override void Act() => Find<SpineNode>(_description.spineID)?.SetSkin(_description.skin);

    public sealed class Description : NodeDescription
    {
        public string? spineID;
        public string? skin;
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        protected override Node Create(IResources resources, Description description, TransformNode parent) =>
            new SpineSkinNode(description, parent);
    }
}
