using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// A group: what is below it moves, scales, hides and ends with it. It draws nothing. For each layer that something below draws
/// in, it owns one object of the world, and what is below hangs there.
/// </summary>
public class TransformNode(string? id, TransformNode? parent) : Node(id)
{
    private readonly Dictionary<string, WorldObject> _layers = [];
    private readonly List<Node> _children = [];
    private HashSet<Node>? _failed;
    private Vector3 _position;

    public TransformNode? Parent { get; } = parent;

    public IReadOnlyList<Node> Children => _children;

    /// <summary>All nodes below that are no groups.</summary>
    public IEnumerable<Node> Leaves => _children.SelectMany(child => child is TransformNode group ? group.Leaves : [child]);

    public bool Visible { get; private set; } = true;

    /// <summary>The group of the whole scene object that this node belongs to.</summary>
    public TransformNode Root => Parent?.Parent is null ? this : Parent.Root;

    public Vector2 Position
    {
        get => new(_position.X, _position.Y);
        set
        {
            _position = new(value, _position.Z);
            ApplyPosition();
        }
    }

    public float X
    {
        get => _position.X;
        set => Position = new(value, _position.Y);
    }

    public float Y
    {
        get => _position.Y;
        set => Position = new(_position.X, value);
    }

    public float Depth => _position.Z;

    /// <summary>Degrees counter-clockwise.</summary>
    public float Rotation
    {
        get;
        set
        {
            field = value;
            foreach (var transform in _layers.Values)
                transform.Turn = value;
        }
    }

    public float Scale
    {
        get;
        set
        {
            field = value;
            ApplyScale();
        }
    } = 1;

    /// <summary>Mirrored left to right.</summary>
    public bool Flipped
    {
        get;
        set
        {
            field = value;
            ApplyScale();
        }
    }

    public void Place(Placement placement)
    {
        Position = placement.Position;
        Scale = placement.Scale;
    }

    public override void SetDepth(float depth)
    {
        _position.Z = depth;
        ApplyPosition();
    }

    /// <summary>Back to the origin, upright, unscaled and unmirrored; the depth stays.</summary>
    public virtual void ResetTransform()
    {
        Position = default;
        Rotation = 0;
        Flipped = false;
        Scale = 1;
    }

    /// <summary>Where the group stands in one of its layers.</summary>
    protected virtual Vector3 PositionIn(string layer) => _position;

    /// <summary>The group's scale in one of its layers.</summary>
    protected virtual Vector2 ScaleIn(string layer) => new(Flipped ? -Scale : Scale, Scale);

    protected void ApplyPosition()
    {
        foreach (var (layer, transform) in _layers)
            transform.Position = PositionIn(layer);
    }

    protected void ApplyScale()
    {
        foreach (var (layer, transform) in _layers)
            transform.Scale = ScaleIn(layer);
    }

    /// <summary>The group's place in a layer, made on first use; none for a layer that the scene doesn't have.</summary>
    public WorldObject? GetOrAdd(string? layer)
    {
        if (string.IsNullOrEmpty(layer))
            return null;
        if (_layers.TryGetValue(layer, out var known))
            return known;
        if (MakeTransform(layer) is not { } transform)
            return null;

        transform.Active = Visible;
        transform.Position = PositionIn(layer);
        transform.Turn = Rotation;
        transform.Scale = ScaleIn(layer);
        _layers.Add(layer, transform);
        return transform;
    }

    /// <summary>The group's place in a layer, if something below has asked for it.</summary>
    public WorldObject? GetLayerTransform(string? layer) => layer is null ? null : _layers.GetValueOrDefault(layer);

    protected virtual WorldObject? MakeTransform(string layer)
    {
        if (Parent is null)
            return new WorldObject("");
        return Parent.GetOrAdd(layer) is { } above ? new WorldObject("", above) : null;
    }

    /// <summary>A node has been built anywhere below the scene object's group.</summary>
    public virtual void Welcome(Node node, IResources resources)
    {
    }

    public virtual void AddChild(Node child) => _children.Add(child);

    public Node? FindChild(string? id)
    {
        var rid = ToRid(id, create: false);
        return rid < 0 ? null : _children.Find(child => child.Rid == rid);
    }

    /// <summary>This node or the first below it with that id, depth first.</summary>
    public Node? FindNode(string? id)
    {
        var rid = ToRid(id, create: false);
        return rid < 0 ? null : Find(this, rid);
    }

    private static Node? Find(Node node, int rid)
    {
        if (node.Rid == rid)
            return node;
        if (node is TransformNode group)
        {
            foreach (var child in group._children)
            {
                if (Find(child, rid) is { } found)
                    return found;
            }
        }
        return null;
    }

    /// <summary>Destroys every node below whose number isn't in the set, with all that hangs on it.</summary>
    public void KeepOnly(IReadOnlySet<int> rids)
    {
        _children.RemoveAll(child =>
        {
            if (!rids.Contains(child.Rid))
            {
                child.Destroy();
                return true;
            }
            (child as TransformNode)?.KeepOnly(rids);
            return false;
        });
    }

    public override void SetVisible(bool visible)
    {
        Visible = visible;
        foreach (var transform in _layers.Values)
            transform.Active = visible;
    }

    public override void SetColor(string layer, SKColorF color, float saturation)
    {
        foreach (var child in _children)
            child.SetColor(layer, color, saturation);
    }

    public override bool Animate(string? animation, float t)
    {
        var known = false;
        foreach (var child in _children)
            known |= child.Animate(animation, t);
        return known;
    }

    public override void SetVariables(IReadOnlyDictionary<string, string> variables)
    {
        foreach (var child in _children)
            child.SetVariables(variables);
    }

    public override void Update(float dt)
    {
        if (!Visible)
            return;
        foreach (var child in _children)
        {
            try
            {
                child.Update(dt);
            }
            catch (Exception failure)
            {
                // Said once, not every frame. The others go on.
                if ((_failed ??= []).Add(child))
                    Log.Error($"A {child.GetType().Name} of the scene fails", failure);
            }
        }
    }

    public override Bounds? GetBounds()
    {
        Bounds? all = null;
        foreach (var child in _children)
        {
            if (child.GetBounds() is { } bounds)
                all = all?.Union(bounds) ?? bounds;
        }
        return all;
    }

    public override bool HitTest(Vector2 point) => _children.Exists(child => child.HitTest(point));

    public override IReadOnlyList<string>? GetLayers()
    {
        var all = _children.SelectMany(child => child.GetLayers() ?? []).Distinct().ToList();
        return all.Count == 0 ? null : all;
    }

    /// <summary>Destroys everything below. The group itself stays usable and can be filled again.</summary>
    public override void Destroy()
    {
        SetVisible(false);
        foreach (var child in _children)
            child.Destroy();
        _children.Clear();
        foreach (var transform in _layers.Values)
            transform.Destroy();
        _layers.Clear();
    }

    public sealed class Description : NodeDescription
    {
        public float x, y;
        public float scale = 1;
        public List<NodeDescription?>? children;

        public void AddChild(NodeDescription child) => (children ??= []).Add(child);
    }

    public sealed class Builder : NodeBuilder<Description>
    {
        public override IEnumerable<NodeDescription?>? ExpandChildren(
            Description description, IReadOnlyDictionary<string, string> variables) =>
            description.children;

        protected override Node Create(IResources resources, Description description, TransformNode parent)
        {
            var group = new TransformNode(description.id, parent);
            group.Place(new Placement(new(description.x, description.y), description.scale));
            return group;
        }
    }
}
