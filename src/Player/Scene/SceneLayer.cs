using Storvane.Host;

namespace Storvane.Player;

/// <summary>One depth of the scene. Its object in the world maps the canvas, in pixels from the bottom left, onto the view.</summary>
public sealed class SceneLayer(string name, float influence, WorldObject parent)
{
    public string Name { get; } = name;

    /// <summary>How far the layer follows the camera: 1 moves with the scene, 0 stays put. Values close to 1 count as 1.</summary>
    public float Influence { get; } = Math.Abs(influence - 1) > 0.01f ? influence : 1;

    public WorldObject Root { get; } = new($"layer<{name}>", parent);

    /// <summary>The tint that everything in the layer has now.</summary>
    public Tint Tint { get; set; } = Tint.None;

    /// <summary>The tint that the next change of colour starts from.</summary>
    public Tint BaseTint { get; set; } = Tint.None;

    public float Depth
    {
        set => Root.Position = Root.Position with { Z = value };
    }

    /// <summary>Makes the canvas as high as the view and puts its centre in the middle.</summary>
    public void Fit(int canvasWidth, int canvasHeight)
    {
        var scale = 2 * Scene2D.ViewHalfHeight / canvasHeight;
        Root.Scale = new(scale, scale);
        Root.Position = new(-0.5f * scale * canvasWidth, -0.5f * scale * canvasHeight, Root.Position.Z);
    }

    public void Destroy() => Root.Destroy();
}
