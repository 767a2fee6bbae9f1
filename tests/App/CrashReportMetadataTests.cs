using Storvane.Host;
using Xunit;

namespace Storvane.App.Tests;

public sealed class CrashReportMetadataTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("crash").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void ACrashTellsWhatWasGoingOn()
    {
        var log = new CrashLog(_folder);
        var metadata = new CrashReportMetadata(log);
        metadata.SetUi("mm");
        metadata.SetUi("sh");
        metadata.SetAd(null);
        metadata.SetUserId(new string('7', 1025));

        var report = File.ReadAllLines(log.Write(new InvalidOperationException("broken on purpose")));

        Assert.Superset(new HashSet<string> { "ad: ", "ui: sh", $"userID: {new string('7', 1024)}" }, report.ToHashSet());
    }
}
