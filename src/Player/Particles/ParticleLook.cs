using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Pictures in which some quads of one mesh cover what is behind and others add light to it, in their order.
/// Adding light is covering it with a colour that has no alpha.
/// </summary>
internal sealed class ParticleLook(string name) : Look(name)
{
    // Quads that add light have their texture coordinates two textures further right.
    private const string Picture = """
        uniform shader _MainTex;

        half4 main(float2 uv) {
            float addsLight = step(1.5, uv.x);
            half4 color = _MainTex.eval(float2(uv.x - 2 * addsLight, uv.y));
            return half4(color.rgb, color.a * (1 - addsLight));
        }
        """;

    // After the quads' own colours. Works on colours multiplied by their alpha, which light doesn't have.
    private const string Tint = """
        uniform half4 _Color;
        uniform half _Saturation;

        half4 main(half4 color) {
            half grey = dot(color.rgb, half3(0.299, 0.587, 0.114));
            return half4(mix(half3(grey), color.rgb, _Saturation) * _Color.rgb, color.a) * _Color.a;
        }
        """;

    private static readonly SKRuntimeEffect PictureEffect = SKRuntimeEffect.CreateShader(Picture, out _);
    private static readonly SKRuntimeEffect TintEffect = SKRuntimeEffect.CreateColorFilter(Tint, out _);

    public override void Prepare(SKPaint paint, Material material, Texture picture, SKColorF colour, SKSize size)
    {
        using var sampler = Sampler(picture, SKMatrix.Identity);
        using var children = new SKRuntimeEffectChildren(PictureEffect) { ["_MainTex"] = sampler };
        using var none = new SKRuntimeEffectUniforms(PictureEffect);
        using var shader = PictureEffect.ToShader(none, children);

        using var uniforms = new SKRuntimeEffectUniforms(TintEffect)
        {
            ["_Color"] = new[] { colour.Red, colour.Green, colour.Blue, colour.Alpha },
            ["_Saturation"] = material.IsEnabled("SATURATION") ? material.GetFloat("_Saturation", 1) : 1,
        };
        using var filter = TintEffect.ToColorFilter(uniforms);

        paint.Shader = shader;
        paint.ColorFilter = filter;
    }
}
