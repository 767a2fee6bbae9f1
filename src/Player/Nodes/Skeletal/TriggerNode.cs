namespace Storvane.Player;

/// <summary>
/// A node that draws nothing and does one thing to another node of its scene object each time it starts to show. Nothing is undone
/// when it hides.
/// </summary>
public abstract class TriggerNode(string? id, TransformNode parent) : Node(id)
{
    private readonly TransformNode _root = parent.Root;
    private bool _visible;

    public sealed override void SetVisible(bool visible)
    {
        if (visible == _visible)
            return;
        _visible = visible;
        if (visible)
            Act();
    }

    protected abstract void Act();

    /// <summary>The target as it is now: a later step of the story may have built it anew.</summary>
    protected T? Find<T>(string? id) where T : Node => _root.FindNode(id) as T;
}
