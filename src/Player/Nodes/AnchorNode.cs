using System.Numerics;

namespace Storvane.Player;

/// <summary>A named point in one layer of a scene object, to which the camera and other objects can be sent.</summary>
public class AnchorNode(string? id, TransformNode parent, string? layer) : TransformNode(id, parent)
{
    public virtual string? AnchorLayer => layer;

    /// <summary>Where the anchor is in the world, now.</summary>
    public virtual Vector2 AnchorPosition => GetLayerTransform(layer)?.ToWorld(Vector2.Zero) ?? default;

    /// <summary>The anchor's scale in the world, now.</summary>
    public virtual float AnchorScale => Math.Abs(GetLayerTransform(layer)?.WorldScaleX ?? 1);

    public new sealed class Description : NodeDescription
    {
        public string? layer;
        public float x, y;
        public float scale = 1;
    }

    public new sealed class Builder : NodeBuilder<Description>
    {
        protected override Node? Create(IResources resources, Description description, TransformNode parent)
        {
            var anchor = new AnchorNode(description.id, parent, description.layer);
            anchor.Place(new Placement(new(description.x, description.y), description.scale));
            return anchor.GetOrAdd(description.layer) is null ? null : anchor;
        }
    }
}
