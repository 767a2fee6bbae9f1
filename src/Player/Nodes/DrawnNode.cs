using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// The base of nodes that draw in one layer through one object of the world, which the node owns. Each kind applies the tint its own
/// way, and overrides the bounds only if the object's drawable doesn't tell its size.
/// </summary>
public abstract class DrawnNode(string? id, string layer, WorldObject root) : Node(id)
{
    public string Layer { get; } = layer;

    /// <summary>What the node draws, itself or in objects below.</summary>
    public WorldObject Object { get; } = root;

    /// <summary>Applies the tints of the layer and of the scene object, already multiplied.</summary>
    protected abstract void SetTint(SKColorF color, float saturation);

    public override void SetColor(string layer, SKColorF color, float saturation)
    {
        if (layer == Layer)
            SetTint(color, saturation);
    }

    public override void SetDepth(float depth) => Object.Position = Object.Position with { Z = depth };

    public override void SetVisible(bool visible) => Object.Active = visible;

    public override Bounds? GetBounds() => Object.ActiveInWorld ? Object.WorldBounds : null;

    public override bool HitTest(Vector2 point) => GetBounds()?.Contains(point) ?? false;

    public override IReadOnlyList<string>? GetLayers() => [Layer];

    public override void Destroy() => Object.Destroy();
}
