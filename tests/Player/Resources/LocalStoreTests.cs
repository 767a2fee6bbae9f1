/*
 * Saves and loads texts in a temporary folder, and damages the files in between to see what the
 * store falls back on. Each test has a folder of its own, deleted afterwards.
 */
using Xunit;

namespace Storvane.Player.Tests;

public sealed class LocalStoreTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory().FullName;
    private readonly LocalStore _store;

    public LocalStoreTests() => _store = new LocalStore(_folder);

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void ADamagedRecordFallsBackToTheOneBefore()
    {
        var current = Path.Combine(_folder, "usrdata", "日本語", "save.data");
        Assert.Null(_store.LoadString("日本語/save.data"));

        Assert.True(_store.SaveString("日本語/save.data", "one"));
        Assert.False(File.Exists(current + ".backup"));
        Assert.True(_store.SaveString("日本語/save.data", "two"));
        Assert.Equal("two", _store.LoadString("日本語/save.data"));

        Flip(current, 13);
        // The second save kept "one" as the backup, which now stands in for the damaged "two".
        Assert.Equal("one", _store.LoadString("日本語/save.data"));
        Assert.True(_store.SaveString("日本語/save.data", "three"));
        Flip(current, 8);
        // Still "one": saving "three" did not put the damaged "two" over the good backup.
        Assert.Equal("one", _store.LoadString("日本語/save.data"));
        Flip(current + ".backup", 4);
        Assert.Null(_store.LoadString("日本語/save.data"));
    }

    [Fact]
    public void ARecordMayBeEmptyAndBytesAfterItAreIgnored()
    {
        Assert.True(_store.SaveString("empty", null));
        Assert.Equal("", _store.LoadString("empty"));

        File.AppendAllText(Path.Combine(_folder, "usrdata", "empty"), "more");
        Assert.Equal("", _store.LoadString("empty"));
    }

    [Fact]
    public void AFailedSaveReturnsFalse()
    {
        // A folder that isn't empty stands where the record should go, so the file can't be put
        // there.
        Directory.CreateDirectory(Path.Combine(_folder, "usrdata", "save", "in the way"));
        Assert.False(_store.SaveString("save", "text"));
    }

    /// <summary>
    /// The last name leads to usrdata2, beside usrdata; comparing only the start of the paths as
    /// text would let it through.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("/save.data")]
    [InlineData("../save.data")]
    [InlineData("a/../../usrdata2/save.data")]
    public void NamesStayBelowTheFolder(string name)
    {
        Assert.False(_store.SaveString(name, "text"));
        Assert.Null(_store.LoadString(name));
        Assert.Empty(Directory.EnumerateFileSystemEntries(_folder));
    }

    private static void Flip(string file, int at)
    {
        var bytes = File.ReadAllBytes(file);
        // Changes a single bit and leaves the length as it was.
        bytes[at] ^= 1;
        File.WriteAllBytes(file, bytes);
    }
}
