using Storvane.Host;
using static Storvane.Host.BlendFactors;
using Mode = Storvane.Player.ImageNode.BlendMode;

namespace Storvane.Player;

/// <summary>The keywords and blend factors of each way of blending an image.</summary>
internal static class ImageBlend
{
    private readonly record struct Pass(string? Keyword, int Source, int Destination, int Operation = Add);

    private static readonly Dictionary<ImageNode.BlendMode, Pass[]> Passes = new()
    {
        [Mode.Normal] = [new(null, SourceAlpha, OneMinusSourceAlpha)],
        [Mode.Darken] = [new("BLEND_DARKEN", One, One, Min)],
        [Mode.Multiply] = [new("BLEND_MULTIPLY", DestinationColor, OneMinusSourceAlpha)],
        [Mode.ColorBurn] = [new("BLEND_COLOR_BURN", One, OneMinusSourceColor)],
        [Mode.LinearBurn] = [new("BLEND_LINEAR_BURN", One, One)],
        [Mode.Lighten] = [new("BLEND_LIGHTEN", One, One, Max)],
        [Mode.Screen] = [new("BLEND_MULTIPLY", One, OneMinusSourceColor)],
        [Mode.ColorDodge] = [new("BLEND_COLOR_DODGE", DestinationColor, Zero)],
        [Mode.LinearDodge] = [new(null, SourceAlpha, One)],
        [Mode.Overlay] = [new("BLEND_OVERLAY", DestinationColor, DestinationColor), new("BLEND_OVERLAY2", DestinationColor, Zero)],
        [Mode.SoftLight] =
            [new("BLEND_SOFT_LIGHT", DestinationColor, DestinationColor), new("BLEND_SOFT_LIGHT2", DestinationColor, Zero)],
        [Mode.HardLight] = [new("BLEND_HARD_LIGHT", One, One), new("BLEND_HARD_LIGHT2", DestinationColor, Zero)],
        [Mode.VividLight] = [new("BLEND_VIVID_LIGHT", DestinationColor, Zero), new("BLEND_VIVID_LIGHT2", One, OneMinusSourceColor)],
        [Mode.LinearLight] = [new("BLEND_LINEAR_LIGHT", One, One), new("BLEND_LINEAR_LIGHT2", One, One, ReverseSubtract)],
    };

    /// <summary>A material for each pass. Unknown modes blend normally.</summary>
    public static IEnumerable<Material> MaterialsFor(ImageNode.BlendMode mode) =>
        Passes.GetValueOrDefault(mode, Passes[Mode.Normal]).Select(MaterialFor);

    private static Material MaterialFor(Pass pass)
    {
        var material = new Material();
        if (pass.Keyword is not null)
            material.Enable(pass.Keyword);
        Set(material, pass.Source, pass.Destination, pass.Operation);
        return material;
    }
}
