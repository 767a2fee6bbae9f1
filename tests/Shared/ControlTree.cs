using Storvane.Host;

namespace Storvane.Tests;

/// <summary>Finds controls on a screen by their kind, parents before their children.</summary>
internal static class ControlTree
{
    public static IEnumerable<T> All<T>(this Control control) where T : Control
    {
        if (control is T found)
            yield return found;
        foreach (var below in (control as Container)?.Children.SelectMany(All<T>) ?? [])
            yield return below;
    }
}
