using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Storvane.Player;

namespace Storvane.App;

/// <summary>Adds what the application stores to the records that files may hold.</summary>
internal static class AppRecords
{
    [ModuleInitializer]
    [SuppressMessage("Usage", "CA2255", Justification = "The names must be known before anything is read or written.")]
    internal static void Register()
    {
        StorableRecords.Add(
            "Data",
            typeof(MetricsAnalyticsData), typeof(AssetDownloadAnalyticsData), typeof(ReviewAnalyticsData),
            typeof(UG), typeof(I18NData), typeof(LocalSaveData), typeof(SentPlaces), typeof(Payment));
        StorableRecords.Add<CachedDrama>("Data.DramaData");
        StorableRecords.Add("Storvane.Player.Ardyle", typeof(SaveData), typeof(LocalUserSettings));
    }
}
