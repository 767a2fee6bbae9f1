using Xunit;

namespace Storvane.Tests;

/// <summary>Waits for what happens beside the test. A busy machine gets all the time it needs: only what never happens fails.</summary>
internal static class Patience
{
    private static readonly TimeSpan Longest = TimeSpan.FromMinutes(2);

    /// <param name="look">Runs again and again, and may step what is waited for.</param>
    public static void Until(Func<bool> look, Func<string>? instead = null) =>
        Assert.True(SpinWait.SpinUntil(look, Longest), instead?.Invoke());
}
