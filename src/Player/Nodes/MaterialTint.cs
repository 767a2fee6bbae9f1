using SkiaSharp;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>How the materials of scene nodes take the tint of their layer.</summary>
public static class MaterialTint
{
    /// <summary>Sets colour and saturation. The material keeps its own alpha, with which other nodes fade it.</summary>
    public static void SetTint(this Material material, SKColorF color, float saturation)
    {
        material.Color = color.WithAlpha(material.Color.Alpha);
        material.SetFloat("_Saturation", saturation);
        if (Math.Abs(saturation - 1) > 0.001f)
            material.Enable("SATURATION");
    }
}
