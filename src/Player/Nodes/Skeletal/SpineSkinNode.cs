namespace Storvane.Player;

/// <summary>Dresses a Spine character of the same scene object in another of its skins.</summary>
public sealed class SpineSkinNode : TriggerNode
{
    private readonly Description description;

    private SpineSkinNode(Description description, TransformNode parent) : base(description.id, parent)
    {
        this.description = description;
        SetVisible(true);
    }

    protected override void Act() => Find<SpineNode>(description.spineID)?.SetSkin(description.skin);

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
