namespace Storvane.Player;

internal static class RandomRange
{
    /// <summary>A random number between two bounds.</summary>
    public static float Between(this Random random, float min, float max) => min + (max - min) * random.NextSingle();
}
