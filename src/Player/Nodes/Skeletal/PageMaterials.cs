using SkiaSharp;
using Storvane.Host;
using Storvane.Skeletal;

namespace Storvane.Player;

/// <summary>A character's materials: one for each atlas page and blend mode, all with the same tint.</summary>
public sealed class PageMaterials
{
    private readonly Dictionary<AtlasPage, Texture> _textures = [];
    private readonly Dictionary<(AtlasPage Page, SlotBlend Blend), Material> _materials = [];
    private (SKColorF Color, float Saturation) _tint = (new(1, 1, 1), 1);

    public PageMaterials(IEnumerable<(AtlasPage Page, Texture Texture)> pages) => Add(pages);

    public void Add(IEnumerable<(AtlasPage Page, Texture Texture)> pages)
    {
        foreach (var (page, texture) in pages)
            _textures[page] = texture;
    }

    public Material For(AtlasPage page, SlotBlend blend)
    {
        if (_materials.TryGetValue((page, blend), out var known))
            return known;
        var material = new Material { MainTexture = _textures.GetValueOrDefault(page) };
        var (source, destination, operation) = blend switch
        {
            SlotBlend.Additive => (BlendFactors.SourceAlpha, BlendFactors.One, BlendFactors.Add),
            SlotBlend.Multiply => (BlendFactors.DestinationColor, BlendFactors.OneMinusSourceAlpha, BlendFactors.Add),
            SlotBlend.Screen => (BlendFactors.One, BlendFactors.OneMinusSourceColor, BlendFactors.Add),
            SlotBlend.Darken => (BlendFactors.One, BlendFactors.One, BlendFactors.Min),
            SlotBlend.Lighten => (BlendFactors.One, BlendFactors.One, BlendFactors.Max),
            _ => (BlendFactors.SourceAlpha, BlendFactors.OneMinusSourceAlpha, BlendFactors.Add)
        };
        BlendFactors.Set(material, source, destination, operation);
        if (KeywordOf(blend) is { } keyword)
            material.Enable(keyword);
        material.SetTint(_tint.Color, _tint.Saturation);
        return _materials[(page, blend)] = material;
    }

    public void SetTint(SKColorF color, float saturation)
    {
        _tint = (color, saturation);
        foreach (var material in _materials.Values)
            material.SetTint(color, saturation);
    }

    /// <summary>For what blend factors can't express.</summary>
    private static string? KeywordOf(SlotBlend blend) => blend switch
    {
        SlotBlend.Overlay => "BLEND_OVERLAY",
        SlotBlend.HardLight => "BLEND_HARD_LIGHT",
        SlotBlend.Difference => "BLEND_DIFFERENCE",
        SlotBlend.Subtract => "BLEND_SUBTRACT",
        SlotBlend.Invert => "BLEND_INVERT",
        _ => null
    };
}
