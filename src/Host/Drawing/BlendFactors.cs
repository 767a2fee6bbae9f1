using SkiaSharp;

namespace Storvane.Host;

/// <summary>Reads the blend factors and the operation that a material holds as whole numbers.</summary>
public static class BlendFactors
{
    public const int Zero = 0, One = 1, DestinationColor = 2, SourceAlpha = 5, OneMinusSourceColor = 6, OneMinusSourceAlpha = 10;
    public const int Add = 0, ReverseSubtract = 2, Min = 3, Max = 4;

    public static void Set(Material material, int source, int destination, int operation)
    {
        material.SetInt("_SrcBlend", source);
        material.SetInt("_DstBlend", destination);
        material.SetInt("_BlendOp", operation);
    }

    /// <summary>Makes a material blend with what lies behind it as another does. Takes over that one's keywords, too.</summary>
    public static void Copy(Material from, Material to)
    {
        foreach (var keyword in from.Keywords)
            to.Enable(keyword);
        Set(to, from.GetInt("_SrcBlend"), from.GetInt("_DstBlend"), from.GetInt("_BlendOp"));
    }

    /// <summary>The drawing library's mode for the factors; where none are set, pictures simply cover what lies behind.</summary>
    public static SKBlendMode ModeOf(Material material) =>
        (material.GetInt("_SrcBlend", SourceAlpha), material.GetInt("_DstBlend", OneMinusSourceAlpha), material.GetInt("_BlendOp")) switch
        {
            (_, _, Min) => SKBlendMode.Darken,
            (_, _, Max) => SKBlendMode.Lighten,
            (SourceAlpha or One, One, Add) => SKBlendMode.Plus,
            (DestinationColor, Zero or OneMinusSourceAlpha, Add) => SKBlendMode.Multiply,
            (One, OneMinusSourceColor, Add) => SKBlendMode.Screen,
            (One, Zero, Add) => SKBlendMode.Src,
            _ => SKBlendMode.SrcOver
        };
}
