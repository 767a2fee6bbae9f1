using System.Numerics;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>What the types of the drawing library lack.</summary>
public static class SkiaExtensions
{
    extension(SKColorF)
    {
        /// <summary>One colour tinted by another, opacity included.</summary>
        public static SKColorF operator *(SKColorF a, SKColorF b) =>
            new(a.Red * b.Red, a.Green * b.Green, a.Blue * b.Blue, a.Alpha * b.Alpha);
    }

    /// <summary>The colour a share of the way to another, opacity included.</summary>
    public static SKColorF Towards(this SKColorF from, SKColorF to, float share) => new(
        float.Lerp(from.Red, to.Red, share),
        float.Lerp(from.Green, to.Green, share),
        float.Lerp(from.Blue, to.Blue, share),
        float.Lerp(from.Alpha, to.Alpha, share));

    internal static SKMatrix ToSkia(this in Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);
}
