/*
 * Maps a linear progress to an eased one with pure functions that hold no state. Ease picks the
 * formula by enum value and leaves powers of two, elastic waves, bounces and the spring to
 * helpers. In-out curves all pass 0.5 at t = 0.5, where their halves meet.
 */
namespace Storvane.Player;

/// <summary>The curves of the timeline. Particle effects have their own, which differ on purpose, and share only the bounce.</summary>
public static class EasingCurves
{
    /// <summary>
    /// Sets the overshoot to about a tenth: EaseInBack dips to -0.1 near t = 0.42.
    /// </summary>
    private const float Back = 1.70158f;
    /// <summary>
    /// Back times 1.525, which keeps that tenth although each half is scaled by 0.5.
    /// </summary>
    private const float BackInOut = 2.5949094f;

    /// <summary>
    /// Bends a progress from 0 to 1. Some curves overshoot, and the exponential and elastic ones miss their ends by a thousandth.
    /// </summary>
    public static float Ease(this Easing easing, float t)
    {
        // Runs from -1 to 0, so out curves can be measured from their end.
        var u = t - 1;
        var w = 2 * t;
        return easing switch
        {
            Easing.EaseInQuad => t * t,
            Easing.EaseOutQuad => (2 - t) * t,
            Easing.EaseInOutQuad => t < 0.5f ? w * t : (4 - w) * t - 1,
            Easing.EaseInCubic => t * t * t,
            Easing.EaseOutCubic => u * u * u + 1,
            Easing.EaseInOutCubic => t < 0.5f ? 4 * t * t * t : 4 * u * u * u + 1,
            Easing.EaseInExpo => Pow2(10 * u),
            Easing.EaseOutExpo => 1 - Pow2(-10 * t),
            Easing.EaseInOutExpo => t < 0.5f ? Pow2(10 * (w - 1)) * 0.5f : (2 - Pow2(-10 * (w - 1))) * 0.5f,
            Easing.EaseInBack => t * t * ((Back + 1) * t - Back),
            Easing.EaseOutBack => u * u * ((Back + 1) * u + Back) + 1,
            Easing.EaseInOutBack => w <= 1
                ? w * w * ((BackInOut + 1) * w - BackInOut) * 0.5f
                : ((w - 2) * (w - 2) * ((BackInOut + 1) * (w - 2) + BackInOut) + 2) * 0.5f,
            Easing.EaseInSine => 1 - MathF.Cos(t * MathF.PI * 0.5f),
            Easing.EaseOutSine => MathF.Sin(t * MathF.PI * 0.5f),
            Easing.EaseInOutSine => (MathF.Cos(t * MathF.PI) - 1) * -0.5f,
            Easing.EaseInElastic => -Pow2(10 * u) * Wave(u),
            Easing.EaseOutElastic => Pow2(-10 * t) * Wave(t) + 1,
            Easing.EaseInOutElastic => w < 1
                ? -0.5f * Pow2(10 * (w - 1)) * Wave(w - 1)
                : 0.5f * Pow2(-10 * (w - 1)) * Wave(w - 1) + 1,
            Easing.EaseInBounce => 1 - Bounce(1 - t),
            Easing.EaseOutBounce => Bounce(t),
            Easing.EaseInOutBounce => t < 0.5f ? (1 - Bounce(1 - w)) * 0.5f : Bounce(w - 1) * 0.5f + 0.5f,
            Easing.Spring => Spring(Math.Clamp(t, 0, 1)),
            _ => t,
        };
    }

    private static float Pow2(float exponent) => MathF.Pow(2, exponent);

    /// <summary>
    /// A sine of period 0.3, shifted by a quarter period so that Wave(0) is -1 and EaseOutElastic
    /// starts at exactly 0.
    /// </summary>
    private static float Wave(float t) => MathF.Sin((t - 0.075f) * MathF.Tau / 0.3f);

    /// <summary>
    /// 7.5625 is 2.75 squared, so neighbouring arcs all meet at 1, as in 0.25 + 0.75 at t = 2 /
    /// 2.75.
    /// </summary>
    internal static float Bounce(float t) => t switch
    {
        < 1 / 2.75f => 7.5625f * t * t,
        < 2 / 2.75f => Hop(t - 1.5f / 2.75f, 0.75f),
        < 2.5f / 2.75f => Hop(t - 2.25f / 2.75f, 0.9375f),
        _ => Hop(t - 2.625f / 2.75f, 0.984375f),
    };

    /// <summary>
    /// Despite its name, top is the arc's lowest value, reached at t = 0.
    /// </summary>
    private static float Hop(float t, float top) => 7.5625f * t * t + top;

    /// <summary>
    /// Needs t within 0 to 1: above 1, rest is negative and its fractional power is NaN.
    /// </summary>
    private static float Spring(float t)
    {
        var rest = 1 - t;
        var swing = MathF.Sin(t * MathF.PI * (0.2f + 2.5f * t * t * t));
        return (1 + 1.2f * rest) * (t + MathF.Pow(rest, 2.2f) * swing);
    }
}
