using System.Text;
using Storvane.Host;

namespace Storvane.App;

/// <summary>
/// The application's own statistics. Events wait in a file until the service has them; they are sent along with other requests.
/// A few are also reported to the attribution service and the social network.
/// </summary>
public sealed partial class AnalyticsService : IGameAnalytics
{
    /// <summary>The characters that one request carries at the most.</summary>
    private const int MaxPayloadLength = 10_000;

    /// <summary>A longer file means that the service never takes the events. It is no longer read, so that they don't pile up.</summary>
    private const int MaxFileSize = 100_000;

    private const string PayloadStart = "{\"list\":[", PayloadEnd = "]}";

    private readonly Stored<List<AnalyticsData>> _file;
    private readonly List<AnalyticsData> _queue;
    private bool _enabled = true;
    private int _episode, _chapter;
    private IReadOnlyDictionary<string, string>? _choiceMetrics;

    public AnalyticsService(LocalRecords records, DeploymentSettings settings, OutsideServices outside)
    {
        (_settings, _social) = (settings, outside.SocialNetwork);
        _attribution = settings.AttributionDevKey == "" ? null : outside.Attribution;
        _file = new Stored<List<AnalyticsData>>(records, "anl.dat");
        _queue = [.. (_file.Read(MaxFileSize) ?? []).OfType<AnalyticsData>()];
        StartAttribution();
        MainThread.LetRun(StartSocialNetwork());
    }

    public bool HasPending => _enabled && _queue.Count > 0;

    public string GetPayload()
    {
        var text = new StringBuilder(PayloadStart);
        foreach (var data in _queue)
        {
            var json = RecordJson.Write(data);
            if (text.Length + json.Length > MaxPayloadLength - PayloadEnd.Length)
                break;
            if (text.Length > PayloadStart.Length)
                text.Append(',');
            text.Append(json);
        }
        return text.Append(PayloadEnd).ToString();
    }

    public void Acknowledge(IReadOnlyList<string?> ids)
    {
        if (_queue.RemoveAll(data => ids.Contains(data.id)) > 0)
            _file.WriteSoon(_queue);
    }

    public void Disable() => _enabled = false;

    public void SetContext(int episode, int chapter, IReadOnlyDictionary<string, string>? choiceMetrics) =>
        (_episode, _chapter, _choiceMetrics) = (episode, chapter, choiceMetrics);

    /// <summary>Something that the reader did. A choice goes by the name that the chapter gives it.</summary>
    public void TrackMetric(string key, params ReadOnlySpan<string?> values)
    {
        var value = key == "choice" && values is [{ } choice] && _choiceMetrics?.GetValueOrDefault(choice) is { } name
            ? name
            : string.Join(';', values);
        Add(new MetricsAnalyticsData { episode_id = _episode, chapter_id = _chapter, key = key, value = value });
    }

    public void TrackAssetDownload(int count, int milliseconds) =>
        Add(new AssetDownloadAnalyticsData { episode_id = _episode, chapter_id = _chapter, asset_num = count, ms = milliseconds });

    public void TrackReview(int stars) => Add(new ReviewAnalyticsData { star = stars });

    private void Add(AnalyticsData data)
    {
        if (!_enabled)
            return;
        _queue.Add(data);
        _file.WriteSoon(_queue);
    }
}
