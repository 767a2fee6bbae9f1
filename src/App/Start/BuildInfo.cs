using System.Text.Json;
using Storvane.Host;

namespace Storvane.App;

/// <summary>Which build this is. The build writes it down, for the log and for crash reports.</summary>
internal sealed record BuildInfo(string? buildID, string? gitCommit, string? date)
{
    public static void Tell(CrashReportMetadata crash)
    {
        try
        {
            if (new BuiltInResources(typeof(BuildInfo).Assembly).Text("build-info") is not { Length: > 0 } text
                || JsonSerializer.Deserialize<BuildInfo>(text) is not { } build)
                return;
            crash.Set("buildID", build.buildID);
            crash.Set("gitCommit", build.gitCommit);
            Log.Info($"BuildInfo: {build.buildID} commit {build.gitCommit} date {build.date}");
        }
        catch (JsonException)
        {
            crash.Set("buildID", "unknown");
            Log.Info("BuildInfo: unknown");
        }
    }
}
