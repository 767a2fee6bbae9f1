namespace Storvane.App;

/// <summary>What readers do, for the statistics.</summary>
public sealed class AnalyticsService
{
    public void TrackMetric(string key, params ReadOnlySpan<string?> values) { }

    public void TrackReview(int stars) { }
}
