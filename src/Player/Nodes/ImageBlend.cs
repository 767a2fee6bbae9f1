using Storvane.Host;
using static Storvane.Host.BlendFactors;

namespace Storvane.Player;

/// <summary>The keywords and blend factors of each way of blending an image.</summary>
internal static class ImageBlend
{
    private readonly record struct Pass(string? Keyword, int Source, int Destination, int Operation = Add);

    private static readonly Dictionary<ImageNode.BlendMode, (Pass First, Pass? Second)> Passes = new()
    {
        [ImageNode.BlendMode.Normal] = (new(null, SourceAlpha, OneMinusSourceAlpha), null),
        [ImageNode.BlendMode.Darken] = (new("BLEND_DARKEN", One, One, Min), null),
        [ImageNode.BlendMode.Multiply] = (new("BLEND_MULTIPLY", DestinationColour, OneMinusSourceAlpha), null),
        [ImageNode.BlendMode.ColorBurn] = (new("BLEND_COLOR_BURN", One, OneMinusSourceColour), null),
        [ImageNode.BlendMode.LinearBurn] = (new("BLEND_LINEAR_BURN", One, One), null),
        [ImageNode.BlendMode.Lighten] = (new("BLEND_LIGHTEN", One, One, Max), null),
        [ImageNode.BlendMode.Screen] = (new("BLEND_MULTIPLY", One, OneMinusSourceColour), null),
        [ImageNode.BlendMode.ColorDodge] = (new("BLEND_COLOR_DODGE", DestinationColour, Zero), null),
        [ImageNode.BlendMode.LinearDodge] = (new(null, SourceAlpha, One), null),
        [ImageNode.BlendMode.Overlay] = (new("BLEND_OVERLAY", DestinationColour, DestinationColour), new("BLEND_OVERLAY2", DestinationColour, Zero)),
        [ImageNode.BlendMode.SoftLight] =
            (new("BLEND_SOFT_LIGHT", DestinationColour, DestinationColour), new("BLEND_SOFT_LIGHT2", DestinationColour, Zero)),
        [ImageNode.BlendMode.HardLight] = (new("BLEND_HARD_LIGHT", One, One), new("BLEND_HARD_LIGHT2", DestinationColour, Zero)),
        [ImageNode.BlendMode.VividLight] = (new("BLEND_VIVID_LIGHT", DestinationColour, Zero), new("BLEND_VIVID_LIGHT2", One, OneMinusSourceColour)),
        [ImageNode.BlendMode.LinearLight] = (new("BLEND_LINEAR_LIGHT", One, One), new("BLEND_LINEAR_LIGHT2", One, One, ReverseSubtract)),
    };

    /// <summary>The material of an image, and that of its second pass where the mode has one. Unknown modes blend normally.</summary>
    public static (Material First, Material? Second) MaterialsFor(ImageNode.BlendMode mode)
    {
        var (first, second) = Passes.GetValueOrDefault(mode, Passes[ImageNode.BlendMode.Normal]);
        return (MaterialFor(first), second is { } pass ? MaterialFor(pass) : null);
    }

    private static Material MaterialFor(Pass pass)
    {
        var material = new Material();
        if (pass.Keyword is not null)
            material.Enable(pass.Keyword);
        Set(material, pass.Source, pass.Destination, pass.Operation);
        return material;
    }
}
