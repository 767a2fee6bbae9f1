using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Draws a mesh in which some quads cover what is behind them and others add light to it, in one pass and in their order. Colours are
/// multiplied by their alpha already, so one without alpha covers nothing and only adds.
/// </summary>
internal sealed class ParticleLook(string name) : Look(name)
{
    private static readonly BuiltInResources Files = new(typeof(ParticleLook).Assembly);
    private static readonly SKRuntimeEffect PictureEffect = SKRuntimeEffect.CreateShader(Files.Text("Looks/Particles/Picture.sksl"), out _);

    /// <summary>A filter, because it comes after the colours of the quads.</summary>
    private static readonly SKRuntimeEffect TintEffect = SKRuntimeEffect.CreateColorFilter(Files.Text("Looks/Particles/Tint.sksl"), out _);

    public override void Prepare(SKPaint paint, Material material, SeenTexture picture, SKColorF color, SKSize size)
    {
        using var sampler = Sampler(picture, SKMatrix.Identity);
        using var children = new SKRuntimeEffectChildren(PictureEffect) { ["_MainTex"] = sampler };
        using var none = new SKRuntimeEffectUniforms(PictureEffect);
        using var shader = PictureEffect.ToShader(none, children);

        using var uniforms = new SKRuntimeEffectUniforms(TintEffect)
        {
            ["_Color"] = new[] { color.Red, color.Green, color.Blue, color.Alpha },
            ["_Saturation"] = material.IsEnabled("SATURATION") ? material.GetFloat("_Saturation", 1) : 1,
        };
        using var filter = TintEffect.ToColorFilter(uniforms);

        paint.Shader = shader;
        paint.ColorFilter = filter;
    }
}
