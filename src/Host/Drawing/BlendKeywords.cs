using SkiaSharp;

namespace Storvane.Host;

/// <summary>
/// The ways of blending that blend factors can't express, asked for by a keyword of the material. Each gives in one pass what image
/// editors show under its name; a keyword that ends in 2 belongs to a second pass, which then has nothing left to do.
/// </summary>
internal static class BlendKeywords
{
    private static readonly SKBlender Nothing = SKBlender.CreateBlendMode(SKBlendMode.Dst);

    private static readonly Dictionary<string, SKBlender> Blenders = new()
    {
        ["BLEND_COLOR_BURN"] = SKBlender.CreateBlendMode(SKBlendMode.ColorBurn),
        ["BLEND_COLOR_DODGE"] = SKBlender.CreateBlendMode(SKBlendMode.ColorDodge),
        ["BLEND_OVERLAY"] = SKBlender.CreateBlendMode(SKBlendMode.Overlay),
        ["BLEND_SOFT_LIGHT"] = SKBlender.CreateBlendMode(SKBlendMode.SoftLight),
        ["BLEND_HARD_LIGHT"] = SKBlender.CreateBlendMode(SKBlendMode.HardLight),
        ["BLEND_LINEAR_BURN"] = Formula("max(s + d - 1, 0)"),
        ["BLEND_LINEAR_LIGHT"] = Formula("clamp(d + 2 * s - 1, 0, 1)"),
        ["BLEND_VIVID_LIGHT"] = Formula("s < 0.5 ? 1 - min((1 - d) / max(2 * s, 0.001), 1) : min(d / max(2 - 2 * s, 0.001), 1)"),
        ["BLEND_DIFFERENCE"] = SKBlender.CreateBlendMode(SKBlendMode.Difference),
        ["BLEND_SUBTRACT"] = Formula("max(d - s, 0)"),
        ["BLEND_INVERT"] = Formula("1 - d"),
        ["BLEND_OVERLAY2"] = Nothing,
        ["BLEND_SOFT_LIGHT2"] = Nothing,
        ["BLEND_HARD_LIGHT2"] = Nothing,
        ["BLEND_LINEAR_LIGHT2"] = Nothing,
        ["BLEND_VIVID_LIGHT2"] = Nothing,
    };

    public static SKBlender? Find(Material material)
    {
        foreach (var keyword in material.Keywords)
        {
            if (Blenders.TryGetValue(keyword, out var blender))
                return blender;
        }
        return null;
    }

    /// <summary>Blends each channel of the source (s) with what lies behind (d), both without their alpha.</summary>
    private static SKBlender Formula(string channel)
    {
        var effect = SKRuntimeEffect.CreateBlender($$"""
            half blend(half s, half d) { return {{channel}}; }

            half4 main(half4 source, half4 behind) {
                half3 s = source.rgb / max(source.a, 0.001);
                half3 d = behind.rgb / max(behind.a, 0.001);
                half3 both = half3(blend(s.r, d.r), blend(s.g, d.g), blend(s.b, d.b));
                return half4(
                    source.rgb * (1 - behind.a) + behind.rgb * (1 - source.a) + both * source.a * behind.a,
                    source.a + behind.a - source.a * behind.a);
            }
            """, out var errors);
        return effect?.ToBlender() ?? throw new InvalidOperationException($"A blend formula can't be compiled: {errors}");
    }
}
