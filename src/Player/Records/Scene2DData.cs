namespace Storvane.Player;

/// <summary>What a chapter's scene starts from: its canvas, its layers and everything the script may place.</summary>
public sealed class Scene2DData
{
    /// <summary>Canvas size in pixels.</summary>
    public int width, height;

    public List<LayerDescription>? layers;

    /// <summary>A description of a kind this version doesn't know leaves a gap.</summary>
    public List<NodeDescription?>? descriptions;
}

/// <summary>A layer of the scene.</summary>
public sealed class LayerDescription
{
    public string? name;

    /// <summary>How far the layer follows the camera: 1 moves with the scene, 0 stays put.</summary>
    public float influence = 1;
}

/// <summary>What a scene node is made from; each kind of node has its own.</summary>
public abstract class NodeDescription
{
    public string? id = Command.NewId();
}

/// <summary>Stands for an id the scene doesn't describe: nothing is built from it.</summary>
public sealed class EmptyDescription : NodeDescription;
