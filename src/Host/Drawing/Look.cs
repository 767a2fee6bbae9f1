using SkiaSharp;

namespace Storvane.Host;

/// <summary>
/// How a material fills a paint. The standard look shows the main texture times the colour, less saturated when the keyword
/// "SATURATION" is on. Looks with an effect of their own are <see cref="EffectLook"/>.
/// </summary>
public class Look
{
    private static readonly string[] MainTextureOnly = ["_MainTex"];

    public Look(string name) => Name = name;

    public static Look Standard { get; } = new("");

    public string Name { get; }

    /// <summary>Names of the material's textures that this look draws.</summary>
    public virtual IReadOnlyCollection<string> Textures => MainTextureOnly;

    /// <summary>
    /// Fills a paint for one drawable. Textures are sampled in texture coordinates, v upwards, stretched over
    /// <paramref name="size"/> local units. The picture comes as <see cref="Texture.ImageAt"/> gives it.
    /// </summary>
    public virtual void Prepare(SKPaint paint, Material material, SeenTexture picture, SKColorF color, SKSize size)
    {
        using var shader = Sampler(picture, SKMatrix.CreateScale(size.Width, size.Height));
        paint.Shader = shader;
        Tint(paint, material, color);
        Blend(paint, material);
    }

    /// <summary>Fills a paint with the picture alone, in texture coordinates, for drawables whose corners carry the colour.</summary>
    internal void PrepareUntinted(SKPaint paint, Material material, SeenTexture picture)
    {
        using var sampler = Sampler(picture, SKMatrix.Identity);
        using var filter = SaturationOf(material) is not 1 and var amount ? Saturate(amount, new SKColorF(1, 1, 1)) : null;
        using var saturated = filter is null ? null : sampler.WithColorFilter(filter);
        paint.Shader = saturated ?? sampler;
        Blend(paint, material);
    }

    /// <summary>Sets how the result blends with what lies behind: by default as the material's blend keyword or factors say.</summary>
    protected internal virtual void Blend(SKPaint paint, Material material)
    {
        if (BlendKeywords.Find(material) is { } blender)
            paint.Blender = blender;
        else
            paint.BlendMode = BlendFactors.ModeOf(material);
    }

    /// <summary>True when the picture is only tinted, for which drawables have faster ways.</summary>
    internal virtual bool IsPlain => GetType() == typeof(Look);

    /// <summary>A shader that gives the picture's colour, or its plain numbers, at texture coordinates, v upwards.</summary>
    protected static SKShader Sampler(SeenTexture seen, SKMatrix placement, TextureWrap? wrap = null)
    {
        var (texture, image, shrinks) = seen;
        var tile = (wrap ?? texture.Wrap) == TextureWrap.Repeat ? SKShaderTileMode.Repeat : SKShaderTileMode.Clamp;
        var fromPixels = new SKMatrix(1f / image.Width, 0, 0, 0, -1f / image.Height, 1, 0, 0, 1);
        placement = placement.PreConcat(fromPixels);
        var sampling = Sampling(texture, shrinks);
        return texture.IsData
            ? image.ToRawShader(tile, tile, sampling, placement)
            : image.ToShader(tile, tile, sampling, placement);
    }

    /// <summary>
    /// No mipmaps for render targets and films: both are shown at about their own size, and the mipmaps would have to be made anew
    /// whenever their picture changes.
    /// </summary>
    private static SKSamplingOptions Sampling(Texture texture, bool shrinks) => texture switch
    {
        { Filter: TextureFilter.Pixels } => new SKSamplingOptions(SKFilterMode.Nearest),
        _ when !shrinks || texture is RenderTarget || texture.Version > 1 => new SKSamplingOptions(SKFilterMode.Linear),
        _ => new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Nearest)
    };

    private static float SaturationOf(Material material) => material.IsEnabled("SATURATION") ? material.GetFloat("_Saturation", 1) : 1;

    private static void Tint(SKPaint paint, Material material, SKColorF color)
    {
        paint.ColorF = new SKColorF(0, 0, 0, Math.Clamp(color.Alpha, 0, 1));
        using var filter = SaturationOf(material) is not 1 and var amount ? Saturate(amount, color)
            : color is { Red: 1, Green: 1, Blue: 1 } ? null
            : SKColorFilter.CreateBlendMode((SKColor)color.WithAlpha(1).Clamp(), SKBlendMode.Modulate);
        paint.ColorFilter = filter;
    }

    private static SKColorFilter Saturate(float amount, SKColorF color)
    {
        var (r, g, b) = (0.299f * (1 - amount), 0.587f * (1 - amount), 0.114f * (1 - amount));
        return SKColorFilter.CreateColorMatrix(
        [
            (r + amount) * color.Red, g * color.Red, b * color.Red, 0, 0,
            r * color.Green, (g + amount) * color.Green, b * color.Green, 0, 0,
            r * color.Blue, g * color.Blue, (b + amount) * color.Blue, 0, 0,
            0, 0, 0, 1, 0
        ]);
    }
}
