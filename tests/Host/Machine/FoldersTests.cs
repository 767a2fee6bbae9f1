using Xunit;

namespace Storvane.Host.Tests.Machine;

public sealed class FoldersTests : IDisposable
{
    private readonly string _root = Directory.CreateTempSubdirectory().FullName;

    [Fact]
    public void OldTemporaryFilesGoWithTheNextStart()
    {
        var folders = new Folders(_root);
        var old = Path.Combine(folders.Temporary, "old");
        var recent = Path.Combine(folders.Temporary, "recent");
        var kept = Path.Combine(folders.Cache, "kept");
        foreach (var file in new[] { old, recent, kept })
            File.WriteAllText(file, "");
        File.SetLastWriteTimeUtc(old, DateTime.UtcNow.AddDays(-2));
        File.SetLastWriteTimeUtc(kept, DateTime.UtcNow.AddDays(-2));

        _ = new Folders(_root);

        Assert.Equal((false, true, true), (File.Exists(old), File.Exists(recent), File.Exists(kept)));
    }

    [Fact]
    public void AnUnusableFolderIsReportedInWords()
    {
        var file = Path.Combine(_root, "file");
        File.WriteAllText(file, "");
        Assert.Throws<HostException>(() => new Folders(file));
    }

    [Fact]
    public void OnlyOneProcessCanClaimTheDataAndTheOtherHearsWhy()
    {
        var folders = new Folders(_root);
        using (folders.Claim())
            Assert.Contains("open already", Assert.Throws<HostException>(() => folders.Claim()).Message);

        Directory.CreateDirectory(Path.Combine(folders.Data, "open"));
        Assert.DoesNotContain("open already", Assert.Throws<HostException>(() => folders.Claim()).Message);
    }

    public void Dispose() => Directory.Delete(_root, recursive: true);
}
