/*
 * Plays a list of frames by keeping a clock and showing the child whose frame covers the current
 * time. The builder hands the frames' nodes out as child descriptions, and the children built from
 * them are matched to frames by id. Each update advances the clock, hides the children and shows
 * the current one again.
 */
namespace Storvane.Player;

/// <summary>A flip-book: shows one of its frames at a time, each for its delay, once or over and over.</summary>
public sealed class SequenceNode(string? id, TransformNode parent, IReadOnlyList<SequenceNode.Frame?> frames, bool loop)
    : TransformNode(id, parent)
{
    /// <summary>
    /// Summed once, with null frames counting as 0; frames added to the list later wouldn't change
    /// it.
    /// </summary>
    private readonly float _duration = frames.Sum(frame => frame?.delay ?? 0);
    private float _time;

    public override void AddChild(Node child)
    {
        base.AddChild(child);
        child.SetVisible(false);
    }

    /// <summary>A sequence that plays once starts again whenever it is shown.</summary>
    public override void SetVisible(bool visible)
    {
        base.SetVisible(visible);
        // Hiding resets the clock too, while a looping sequence keeps its place.
        if (!loop)
            _time = 0;
    }

    /// <summary>Frames get no updates, because they are pictures. Only the Spine characters in them move.</summary>
    public override void Update(float dt)
    {
        _time += dt;
        // Wraps the clock into one round: at 1.2 s with a duration of 0.5, 1.2 - 0.5 * 2 leaves
        // 0.2. The check for tiny durations avoids dividing by zero.
        if (loop)
            _time = _duration < 0.001f ? 0 : _time - _duration * MathF.Floor(_time / _duration);

        foreach (var child in Children)
            child.SetVisible(false);
        FindChild(CurrentFrame()?.node?.id)?.SetVisible(true);
        foreach (var character in Leaves.OfType<SpineNode>())
            character.Update(dt);
    }

    private Frame? CurrentFrame()
    {
        var start = 0f;
        foreach (var frame in frames)
        {
            if (frame is null)
                continue;
            // The end is exclusive: with delays of 0.2 and 0.3, time 0.2 belongs to the second
            // frame, and a frame with delay 0 is never current.
            if (_time >= start && _time < start + frame.delay)
                return frame;
            start += frame.delay;
        }
        // Reached when a sequence that plays once has run past its last frame.
        return null;
    }

    public sealed class Frame
    {
        public NodeDescription? node;

        /// <summary>Seconds.</summary>
        public float delay;
    }

    public new sealed class Description : NodeDescription
    {
        public List<Frame?>? frames = [];
        public bool loop = true;

        public void AddFrame(NodeDescription node, float delay) => (frames ??= []).Add(new Frame { node = node, delay = delay });
    }

    public new sealed class Builder : NodeBuilder<Description>
    {
        public override IEnumerable<NodeDescription?>? ExpandChildren(
            Description description, IReadOnlyDictionary<string, string> variables) =>
            description.frames?.Select(frame => frame?.node);

        protected override Node? Create(IResources resources, Description description, TransformNode parent) =>
            description.frames is null ? null : new SequenceNode(description.id, parent, description.frames, description.loop);
    }
}
