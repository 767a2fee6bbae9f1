using Storvane.Player;

namespace Storvane.App;

/// <summary>What the reader has set on this machine: what the story applies, the language and what became of the review prompt.</summary>
public sealed class LocalUserSettings : EngineSettings
{
    /// <summary>As its speakers name it; null until one is chosen.</summary>
    public string? language;

    /// <summary>Unix seconds.</summary>
    public int lastAskedForReviewTime;

    public bool userReviewedAsPerfect;

    /// <summary>The file of the settings. It has none before the first change: then a new record holds the defaults.</summary>
    public static Stored<LocalUserSettings> File(LocalRecords records) => new(records, "cfg.dat");
}
