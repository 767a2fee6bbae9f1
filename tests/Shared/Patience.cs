using Xunit;

namespace Storvane.Tests;

/// <summary>Waits for background work. A busy machine gets all the time it needs: only what never happens fails.</summary>
internal static class Patience
{
    private static readonly TimeSpan Longest = TimeSpan.FromMinutes(2);

    /// <param name="look">Runs again and again, and may itself advance the work.</param>
    public static void Until(Func<bool> look, Func<string>? instead = null) =>
        Assert.True(SpinWait.SpinUntil(look, Longest), instead?.Invoke());
}
