namespace Storvane.Host.Tests.Drawing;

internal static class FixtureExtensions
{
    /// <summary>Changes a fresh object in the expression that makes it.</summary>
    public static T With<T>(this T made, Action<T> change)
    {
        change(made);
        return made;
    }
}
