using Storvane.Player;

namespace Storvane.App;

/// <summary>The drama as it was last downloaded, good for as long as the service names the same manifest hash.</summary>
public sealed class CachedDrama
{
    public string? hash;
    public DramaData? drama;

    /// <summary>The hash of each file, by path.</summary>
    public Dictionary<string, string>? assets;

    /// <summary>For each chapter the names that statistics use for its choices; null when they are not wanted.</summary>
    public Dictionary<string, Dictionary<string, string>>? choiceMetrics;
}
