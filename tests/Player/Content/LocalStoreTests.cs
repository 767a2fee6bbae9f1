using Xunit;

namespace Storvane.Player.Tests;

public sealed class LocalStoreTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory().FullName;
    private readonly LocalStore store;

    public LocalStoreTests() => store = new LocalStore(folder);

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void TheLastWholeGenerationIsWhatLoads()
    {
        var current = Path.Combine(folder, "usrdata", "日本語", "save.data");
        Assert.Null(store.LoadString("日本語/save.data"));

        Assert.True(store.SaveString("日本語/save.data", "one"));
        Assert.False(File.Exists(current + ".backup"));
        Assert.True(store.SaveString("日本語/save.data", "two"));
        Assert.Equal("two", store.LoadString("日本語/save.data"));

        Flip(current, 13);
        Assert.Equal("one", store.LoadString("日本語/save.data"));
        Assert.True(store.SaveString("日本語/save.data", "three"));
        Flip(current, 8);
        Assert.Equal("one", store.LoadString("日本語/save.data"));
        Flip(current + ".backup", 4);
        Assert.Null(store.LoadString("日本語/save.data"));
    }

    [Fact]
    public void AnEmptyRecordIsARecordAndWhatFollowsOneIsIgnored()
    {
        Assert.True(store.SaveString("empty", null));
        Assert.Equal("", store.LoadString("empty"));

        File.AppendAllText(Path.Combine(folder, "usrdata", "empty"), "more");
        Assert.Equal("", store.LoadString("empty"));
    }

    [Theory]
    [InlineData("")]
    [InlineData("/save.data")]
    [InlineData("../save.data")]
    [InlineData("a/../../usrdata2/save.data")]
    public void NamesStayBelowTheFolder(string name)
    {
        Assert.False(store.SaveString(name, "text"));
        Assert.Null(store.LoadString(name));
        Assert.Empty(Directory.EnumerateFileSystemEntries(folder));
    }

    private static void Flip(string file, int at)
    {
        var bytes = File.ReadAllBytes(file);
        bytes[at] ^= 1;
        File.WriteAllBytes(file, bytes);
    }
}
