using Storvane.Host;

namespace Storvane.Player;

internal static class LeftOut
{
    /// <summary>Says once, when a character is loaded, what of it can't be shown.</summary>
    public static void LogLeftOut(this IEnumerable<string> features, string path)
    {
        var all = string.Join(", ", features.Distinct());
        if (all.Length > 0)
            Log.Info($"{path} is shown without: {all}");
    }
}
