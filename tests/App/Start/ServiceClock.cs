namespace Storvane.App.Tests;

/// <summary>The service's own clock, which differs from this machine's.</summary>
internal sealed class ServiceClock : TimeProvider
{
    public TimeSpan IsAheadBy { get; set; }

    public override DateTimeOffset GetUtcNow() => DateTimeOffset.UtcNow + IsAheadBy;
}
