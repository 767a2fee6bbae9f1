namespace Storvane.Player;

/// <summary>
/// The base of all node builders. A kind implements <see cref="Create"/>; the new node joins its parent here, once it is whole.
/// </summary>
public abstract class NodeBuilder<T> : INodeBuilder where T : NodeDescription
{
    public Type DescriptionType => typeof(T);

    public virtual IEnumerable<NodeDescription?>? ExpandChildren(T description, IReadOnlyDictionary<string, string> variables) => null;

    public virtual void Preload(IPreloader preloader, T description)
    {
    }

    /// <summary>
    /// The new node, drawing below <see cref="TransformNode.GetOrAdd"/> of the parent for its layer; none when it can't be made.
    /// </summary>
    protected abstract Node? Create(IResources resources, T description, TransformNode parent);

    IEnumerable<NodeDescription?>? INodeBuilder.ExpandChildren(
        NodeDescription description, IReadOnlyDictionary<string, string> variables) => ExpandChildren((T)description, variables);

    void INodeBuilder.PreloadDescription(IPreloader preloader, NodeDescription description) => Preload(preloader, (T)description);

    Node? INodeBuilder.CreateNode(IResources resources, NodeDescription description, TransformNode parent)
    {
        var node = Create(resources, (T)description, parent);
        if (node is not null)
            parent.AddChild(node);
        return node;
    }
}
