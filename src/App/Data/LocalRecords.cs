using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>The shell's own records in the program's data folder.</summary>
public sealed class LocalRecords(LocalStore store)
{
    static LocalRecords()
    {
        StorableRecords.Add(
            "Data",
            typeof(MetricsAnalyticsData), typeof(AssetDownloadAnalyticsData), typeof(ReviewAnalyticsData),
            typeof(UG), typeof(I18NData), typeof(LocalSaveData));
        StorableRecords.Add<CachedDrama>("Data.DramaData");
        StorableRecords.Add<SaveData>("Storvane.Player.Ardyle.SaveData");
    }

    /// <summary>Null when there is no such file, or none that can be read; the latter is logged.</summary>
    public T? Read<T>(string name) where T : class
    {
        if (store.LoadBytes(name) is not { } file)
            return null;
        // A file can name its record as another version of the program did.
        Func<string, Type?>? renamed = typeof(T).IsGenericType ? null : _ => typeof(T);
        return BinarySerializer.Deserialize<T>(file, error => Log.Warn($"Unable to load {name}: {error}"), renamed);
    }

    public bool Write(string name, object record) => store.SaveBytes(name, BinarySerializer.Serialize(record, CompressionKind.Deflate));
}
