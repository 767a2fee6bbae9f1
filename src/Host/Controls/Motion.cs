namespace Storvane.Host;

/// <summary>Moves values step by step, to animate controls.</summary>
internal static class Motion
{
    public static float Toward(float value, float target, float step) =>
        value < target ? Math.Min(value + step, target) : Math.Max(value - step, target);

    /// <summary>Fast first, then settling.</summary>
    public static float Soft(float t) => 1 - (1 - t) * (1 - t) * (1 - t);
}
