namespace Storvane.Player;

/// <summary>Starts an animation on a Spine character of the same scene object.</summary>
public sealed class AnimationNode : TriggerNode
{
    private readonly Description _description;

    private AnimationNode(Description description, TransformNode parent) : base(description.id, parent)
    {
        _description = description;
        SetVisible(true);
    }

    protected override void Act() => Find<SpineNode>(_description.targetID)
        ?.Animate(_description.animation, _description.track, _description.speed, _description.mix, _description.loop);

    public sealed class Description : NodeDescription
    {
        public string? targetID;
        public string? animation;
        public int track;

        /// <summary>Stored by editors; characters don't use it.</summary>
        public float weight = 1;

        public float speed = 1;

        /// <summary>Seconds over which the animation takes over from what played on its track.</summary>
        public float mix;

        public bool loop = true;
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        protected override Node Create(IResources resources, Description description, TransformNode parent) =>
            new AnimationNode(description, parent);
    }
}
