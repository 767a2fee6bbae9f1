using Storvane.Host;

namespace Storvane.App;

/// <summary>
/// Short codes that tell in a crash report what the program was doing. An empty one means that nothing of that kind was going on.
/// </summary>
public sealed class CrashReportMetadata(CrashLog log)
{
    private const int MaxLength = 1024;

    /// <summary>The menu screen in front.</summary>
    public void SetUi(string? code) => Set("ui", code);

    /// <summary>The advertisement being shown.</summary>
    public void SetAd(string? code) => Set("ad", code);

    /// <summary>How far the sign-in to the games service has got.</summary>
    public void SetGpg(string? code) => Set("gpg", code);

    public void SetUserId(string? id) => Set("userID", id);

    /// <summary>Whether the program is being suspended or resumed.</summary>
    public void SetSuspend(string? code) => Set("suspend", code);

    public void Set(string key, string? value) => log.Set(key, value is { Length: > MaxLength } ? value[..MaxLength] : value ?? "");
}
