using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>Short ways to describe what a scene is made of, in pixels of the canvas from the bottom left.</summary>
internal static class Describe
{
    public const string Far = "far", Middle = "middle", Near = "near", Front = "front";

    public static TransformNode.Description Group(string id, params NodeDescription[] children) =>
        new() { id = id, children = [.. children] };

    /// <summary>A part of a background, drawn larger than the screen.</summary>
    public static ImageNode.Description Background(string picture, string layer) =>
        Image(picture, layer, -Backdrop.MarginX, -Backdrop.MarginY, Backdrop.Width, Backdrop.Height);

    public static ImageNode.Description Image(string picture, string layer, float x, float y, float width, float height) => new()
    {
        id = $"{picture}@{x}",
        path = $"pictures/{picture}",
        layer = layer,
        x = x, y = y, w = width, h = height
    };

    public static ParticlesNode.Description Effect(string name, string layer, float x, float y, float scale = 1) => new()
    {
        id = $"{name} in {layer}",
        path = $"effects/{name}.json",
        atlasPath = $"effects/{name}.atlas.json",
        emitter = name,
        layer = layer,
        x = x, y = y, scale = scale
    };

    /// <summary>A variable of the object decides which of the nodes is shown.</summary>
    public static VariantsNode.Description Variants(string variable, params (string Value, NodeDescription Node)[] values) => new()
    {
        id = variable, name = variable, values = values.ToDictionary(value => value.Value, value => (NodeDescription?)value.Node)
    };
}
