namespace Storvane.Service;

/// <summary>The service's own HTTP headers.</summary>
public static class ApiHeaderNames
{
    public const string AppVersion = "X-appVersion";
    public const string OsType = "X-osType";
    public const string AppType = "X-appType";
    public const string VersionCheck = "X-versionCheck";
    public const string PackageName = "X-packagename";
    public const string CountryCode = "X-countryCode";
    public const string DeviceName = "X-deviceName";
    public const string Referrer = "X-referrer";
    public const string IgnoreError = "X-ignoreError";
    public const string Report = "X-report";
    public const string Analytics = "X-analytics";

    // The service knows these as well; the player never sends them.
    public const string AdvertisingId = "X-adid";
    public const string LanguageId = "X-langId";

    public const string Status = "X-Status";
    public const string MaintenanceTill = "X-MaintenanceTill";
    public const string MaintenanceLink = "X-MaintenanceFb";
    public const string MaintenanceLinkRu = "X-MaintenanceVk";
}
