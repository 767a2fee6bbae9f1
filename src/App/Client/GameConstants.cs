using System.Globalization;

namespace Storvane.App;

/// <summary>Numbers that the service may set. One that it leaves out or that can't be read keeps its usual value.</summary>
public sealed record GameConstants
{
    /// <summary>Seconds until a link that no other application has taken opens in the browser.</summary>
    public float AppOpenTimeout { get; init; } = 1;

    /// <summary>The longest name that a reader may choose, in characters.</summary>
    public int MaxNameSize { get; init; } = 10;

    // The service also sets limits for downloads. They are read for whoever wants them; the application needs none, as it checks the
    // room on the disk against the files that are missing.
    public int DownloadLimit { get; init; }
    public int RequiredFreeBuffer { get; init; } = 1;
    public int RequiredFreeSpace { get; init; } = 1;

    internal static GameConstants Read(IReadOnlyDictionary<string, string> values)
    {
        var usual = new GameConstants();
        return new GameConstants
        {
            AppOpenTimeout = Number("app_open_timeout", usual.AppOpenTimeout),
            MaxNameSize = Number("max_name_size", usual.MaxNameSize),
            DownloadLimit = Number("download_limit", usual.DownloadLimit),
            RequiredFreeBuffer = Number("required_free_buffer", usual.RequiredFreeBuffer),
            RequiredFreeSpace = Number("required_free_space", usual.RequiredFreeSpace),
        };

        T Number<T>(string name, T otherwise) where T : IParsable<T> =>
            T.TryParse(values.GetValueOrDefault(name), CultureInfo.InvariantCulture, out var number) ? number : otherwise;
    }
}
