using System.Security.Cryptography;

namespace Storvane.App;

/// <summary>
/// An event for the service's statistics. Events wait in a local file and travel as JSON; the names of
/// their members are part of both.
/// </summary>
public abstract class AnalyticsData
{
    /// <summary>The service names the events that it has stored by this id.</summary>
    public string id = RandomNumberGenerator.GetString("abcdefghijklmnopqrstuvwxyz0123456789", 8);

    public abstract string type { get; }
}

/// <summary>A choice made, a link followed, a banner seen.</summary>
public sealed class MetricsAnalyticsData : AnalyticsData
{
    public int episode_id;
    public int chapter_id;
    public string? key;

    /// <summary>The values of the event, joined by ";".</summary>
    public string? value;

    public override string type => "metrics";
}

public sealed class AssetDownloadAnalyticsData : AnalyticsData
{
    public int episode_id;
    public int chapter_id;

    /// <summary>One more than the files that came.</summary>
    public int asset_num;

    public int ms;

    public override string type => "asset_download";
}

public sealed class ReviewAnalyticsData : AnalyticsData
{
    public int star;

    public override string type => "review";
}
