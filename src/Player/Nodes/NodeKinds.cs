using Storvane.Host;

namespace Storvane.Player;

/// <summary>The kinds of node that a scene is built from. Builds trees of descriptions and asks for their resources.</summary>
public sealed class NodeKinds
{
    private readonly Dictionary<Type, INodeBuilder> _builders = [];

    /// <summary>Types of descriptions without a builder, each of which is logged once.</summary>
    private readonly HashSet<Type> _unknown = [];

    /// <summary>All kinds that stories use. A new kind adds its builder here, and its description to the storable records.</summary>
    /// <param name="videos">What plays the films of the scene.</param>
    public NodeKinds(VideoBackends videos)
    {
        RegisterBuilder(new TransformNode.Builder());
        RegisterBuilder(new AnchorNode.Builder());
        RegisterBuilder(new ImageNode.Builder());
        RegisterBuilder(new ImageScrollNode.Builder());
        RegisterBuilder(new SequenceNode.Builder());
        RegisterBuilder(new TextNode.Builder());
        RegisterBuilder(new VariantsNode.Builder());
        RegisterBuilder(new ParticlesNode.Builder());
        RegisterBuilder(new DragonbonesNode.Builder(Pointer));
        RegisterBuilder(new DragonbonesAnchorNode.Builder());
        RegisterBuilder(new DragonbonesSkinNode.Builder());
        RegisterBuilder(new DragonbonesVariantsNode.Builder());
        RegisterBuilder(new SpineNode.Builder());
        RegisterBuilder(new SpineSkinNode.Builder());
        RegisterBuilder(new AnimationNode.Builder());
        RegisterBuilder(new DragonbonesTagsNode.Builder());
        RegisterBuilder(new BreathNode.Builder());
        RegisterBuilder(new CameraAlphaNode.Builder());
        RegisterBuilder(new VideoNode.Builder(videos));
    }

    /// <summary>The reader's pointer, for nodes that react to it. The scene updates it every frame.</summary>
    public ScenePointer Pointer { get; } = new();

    /// <summary>The first builder of a type of description stays until it is unregistered.</summary>
    public void RegisterBuilder(INodeBuilder builder) => _builders.TryAdd(builder.DescriptionType, builder);

    public void UnregisterBuilder(INodeBuilder builder)
    {
        if (_builders.GetValueOrDefault(builder.DescriptionType) == builder)
            _builders.Remove(builder.DescriptionType);
    }

    /// <summary>
    /// Builds the nodes of a description below a group, as far as the variables choose them. Nodes that exist already are shown again, and
    /// those not chosen are hidden, so a change of variables never destroys a node. What fails is left out.
    /// </summary>
    public void BuildNode(
        IResources resources, NodeDescription? description, TransformNode parent, IReadOnlyDictionary<string, string> variables)
    {
        if (description is null or EmptyDescription)
            return;
        if (!_builders.TryGetValue(description.GetType(), out var builder))
        {
            if (_unknown.Add(description.GetType()))
                Log.Warn($"Nothing builds the node '{description.id}': there is no builder for {description.GetType()}");
            return;
        }
        try
        {
            var node = parent.FindChild(description.id);
            if (node is null)
            {
                node = builder.CreateNode(resources, description, parent);
                if (node is not null)
                    parent.Root.Welcome(node, resources);
            }
            else
                node.SetVisible(true);

            if (node is not TransformNode group)
                return;
            foreach (var child in group.Children)
                child.SetVisible(false);
            foreach (var child in builder.ExpandChildren(description, variables) ?? [])
                BuildNode(resources, child, group, variables);
        }
        catch (Exception failure)
        {
            Log.Warn($"The node '{description.id}' of the scene can't be built", failure);
        }
    }

    /// <summary>A description and all below it that the variables choose, of the kinds that can be built.</summary>
    public IEnumerable<NodeDescription> Walk(NodeDescription? description, IReadOnlyDictionary<string, string> variables)
    {
        if (description is null || !_builders.TryGetValue(description.GetType(), out var builder))
            yield break;
        yield return description;
        foreach (var child in builder.ExpandChildren(description, variables) ?? [])
        {
            foreach (var below in Walk(child, variables))
                yield return below;
        }
    }

    /// <summary>Collects the numbers of all nodes that the variables choose, and asks for the resources that they need.</summary>
    public void PreloadNode(
        IPreloader? preloader, ISet<int>? rids, NodeDescription? description, IReadOnlyDictionary<string, string> variables)
    {
        foreach (var chosen in Walk(description, variables))
        {
            rids?.Add(Node.ToRid(chosen.id, create: true));
            if (preloader is not null)
                _builders[chosen.GetType()].PreloadDescription(preloader, chosen);
        }
    }
}
