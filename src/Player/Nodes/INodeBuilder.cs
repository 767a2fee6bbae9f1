namespace Storvane.Player;

/// <summary>Makes the nodes of one kind from their descriptions. Kinds derive from <see cref="NodeBuilder{T}"/>.</summary>
public interface INodeBuilder
{
    /// <summary>The one type of description that the builder serves; types derived from it need a builder of their own.</summary>
    Type DescriptionType { get; }

    /// <summary>What to build below the node for these variables of the scene object; none for kinds without children.</summary>
    IEnumerable<NodeDescription?>? ExpandChildren(NodeDescription description, IReadOnlyDictionary<string, string> variables);

    /// <summary>Asks for the resources that the node will need.</summary>
    void PreloadDescription(IPreloader preloader, NodeDescription description);

    /// <summary>Makes the node below its parent; none when something that it needs is missing.</summary>
    Node? CreateNode(IResources resources, NodeDescription description, TransformNode parent);
}
