using System.Numerics;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// The group under which every object hangs. Moving and scaling it pans and zooms the scene, and each layer follows by its own
/// influence, which gives depth.
/// </summary>
public sealed class LayerInfluence(IReadOnlyList<SceneLayer> layers) : TransformNode("Camera", null)
{
    /// <summary>Moves the named layers by an offset from their place, and all others back to theirs.</summary>
    public void ShakeLayers(IEnumerable<string> names, Vector2 offset)
    {
        ApplyPosition();
        foreach (var name in names)
        {
            if (GetLayerTransform(name) is { } transform)
                transform.Position += new Vector3(offset * InfluenceOf(name), 0);
        }
    }

    protected override Vector3 PositionIn(string layer) => new(Position * InfluenceOf(layer), Depth);

    /// <summary>A layer may run ahead of the camera, but never zooms more than it.</summary>
    protected override Vector2 ScaleIn(string layer) =>
        Vector2.Lerp(Vector2.One, base.ScaleIn(layer), Math.Clamp(InfluenceOf(layer), 0, 1));

    protected override WorldObject? MakeTransform(string layer) =>
        Find(layer) is { } found ? new WorldObject("camera", found.Root) : null;

    private float InfluenceOf(string layer) => Find(layer)?.Influence ?? 1;

    private SceneLayer? Find(string name) => layers.FirstOrDefault(layer => layer.Name == name);
}
