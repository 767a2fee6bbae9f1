using Storvane.Service;

namespace Storvane.App;

/// <summary>The statistics as the client sees them: events that ride along with requests, and where the reader is.</summary>
public interface IGameAnalytics : IAnalyticsSource
{
    /// <summary>Episode and chapter count from 1 and are 0 when the drama lacks them.</summary>
    /// <param name="choiceMetrics">The names that the chapter's choices have in the statistics.</param>
    void SetContext(int episode, int chapter, IReadOnlyDictionary<string, string>? choiceMetrics);
}
