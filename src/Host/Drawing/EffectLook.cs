using System.Numerics;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>
/// A look with a small effect of its own, written in the drawing library's shading language. The effect's
/// <c>half4 main(float2 uv)</c> gets texture coordinates, v upwards, and returns a premultiplied colour.
/// Its uniforms are filled from the material by their names: numbers and vectors from properties, textures as
/// <c>uniform shader</c>, and a keyword as a float that is 1 while the keyword is on.
/// "_Color" is the material's colour times the drawable's.
/// </summary>
public sealed partial class EffectLook : Look
{
    private readonly SKRuntimeEffect _effect;
    private readonly (string Name, int Floats)[] _uniforms;

    public EffectLook(string name, string source) : base(name)
    {
        _effect = SKRuntimeEffect.CreateShader(source, out var errors)
            ?? throw new ArgumentException($"The effect of '{name}' can't be compiled: {errors}", nameof(source));
        _uniforms = [.. Uniform().Matches(source)
            .Where(match => match.Groups["type"].Value != "shader")
            .Select(match => (match.Groups["name"].Value, Components(match.Groups["type"].Value)))];
    }

    public override IReadOnlyCollection<string> Textures => (IReadOnlyCollection<string>)_effect.Children;

    public override void Prepare(SKPaint paint, Material material, SeenTexture picture, SKColorF color, SKSize size)
    {
        using var uniforms = new SKRuntimeEffectUniforms(_effect);
        using var children = new SKRuntimeEffectChildren(_effect);
        foreach (var (name, floats) in _uniforms)
        {
            var values = Values(material, name, floats, color);
            uniforms[name] = floats == 1 ? values[0] : values;
        }

        var samplers = new List<SKShader>();
        foreach (var name in _effect.Children)
        {
            var texture = name == "_MainTex" ? picture with { Shrinks = true } : (material.GetTexture(name) ?? Texture.White).Whole;
            var sampler = Sampler(texture, SKMatrix.Identity, material.Wrap);
            samplers.Add(sampler);
            children[name] = sampler;
        }

        using var shader = _effect.ToShader(uniforms, children, SKMatrix.CreateScale(size.Width, size.Height));
        samplers.ForEach(sampler => sampler.Dispose());
        paint.Shader = shader;
        paint.ColorF = new SKColorF(0, 0, 0);
        Blend(paint, material);
    }

    internal override bool IsPlain => false;

    private static float[] Values(Material material, string name, int floats, SKColorF color)
    {
        var value = name switch
        {
            "_Color" => new Vector4(color.Red, color.Green, color.Blue, color.Alpha),
            "_Saturation" => new Vector4(material.GetFloat(name, 1)),
            _ when material.IsEnabled(name) => Vector4.One,
            _ => material.GetVector(name)
        };
        var values = new float[floats];
        for (var i = 0; i < floats; i++)
            values[i] = value[i];
        return values;
    }

    private static int Components(string type) => char.IsDigit(type[^1]) ? type[^1] - '0' : 1;

    [GeneratedRegex(@"\buniform\s+(?<type>\w+)\s+(?<name>\w+)\s*;")]
    private static partial Regex Uniform();
}
