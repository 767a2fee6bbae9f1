/*
 * Hands XML text to ContentManifest.Parse and checks the manifest, the assets that CollectAssets
 * gathers from it, and the refusals. Parse reports through the callback it is given, which fills
 * _log here, so a test can check the null result and the complaints together. xUnit creates a new
 * instance for each test case, so the log starts empty.
 */
using Xunit;

namespace Storvane.Service.Tests;

public class ContentManifestTests
{
    private readonly List<string> _log = [];

    [Fact]
    public void KeepsOneAssetForEachPathAndLeavesTheChaptersOwnFilesOut()
    {
        var manifest = ContentManifest.Parse(
            """
            <manifest data="d.bin" extra="x"><episodes>
              <episode>
                <assets><asset path="a" hash="1"/><asset path="src/1" hash="2"/><asset hash="3"/></assets>
                <chapters>
                  <chapter path="src/1" canvas="src/2">
                    <assets><asset path="b" hash="4"/><asset path="src/2" hash="5"/></assets>
                    <metrics><m k="c1" v="left"/></metrics>
                  </chapter>
                  <chapter><assets><asset path="a" hash="6"/></assets></chapter>
                </chapters>
              </episode>
              <episode/>
            </episodes></manifest>
            """, _log.Add)!;

        Assert.Equal("d.bin", manifest.Data);
        // Path a is listed twice and keeps its first position but its last hash, 6. The assets
        // src/1 and src/2 are dropped because a chapter names them as path or canvas, even though
        // the episode lists src/1 before that chapter. An asset without a path is dropped too.
        Assert.Equal([new("a", "6"), new("b", "4")], manifest.CollectAssets());
        Assert.Equal([new("c1", "left")], manifest.Episodes[0].Chapters[0].Metrics);
        Assert.Empty(_log);
    }

    [Theory]
    [InlineData("", 0)]
    [InlineData("<manifest>", 1)]
    [InlineData("<html/>", 1)]
    [InlineData("<!DOCTYPE manifest [<!ENTITY x SYSTEM \"file:///etc/hostname\">]><manifest data=\"&x;\"/>", 1)]
    public void AnythingElseIsNoManifest(string text, int complaints)
    {
        Assert.Null(ContentManifest.Parse(text, _log.Add));
        Assert.Equal(complaints, _log.Count);
    }

    [Fact]
    public void DeepNestingIsRefusedAtOnce()
    {
        var text = $"<manifest>{string.Concat(Enumerable.Repeat("<a>", 1_000_000))}";
        Assert.Null(ContentManifest.Parse(text, _log.Add));
        // Single also demands that the refusal is reported once and not for each level.
        Assert.Contains("nested", Assert.Single(_log));
    }
}
