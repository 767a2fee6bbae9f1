using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests;

public sealed class AndroidVideoPlayerTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("video").FullName;
    private readonly FakeAndroid _android = new();
    private readonly VideoBackends _backends = new();

    public AndroidVideoPlayerTests()
    {
        VideoCopy.Folder = _folder;
        AndroidVideoPlayer.Bridge = _android;
    }

    public void Dispose()
    {
        AndroidVideoPlayer.Bridge = null;
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void AVideoInMemoryPlaysFromItsCopyAndEverythingIsFreedInOrder()
    {
        _android.Refused = "videoWithData";
        var (player, sizes) = (new NativeVideoPlayer(_backends), new List<(int, int)>());
        Assert.True(player.Load([1, 2, 3], true, () => sizes.Add((player.Width, player.Height))));
        player.Play();
        Frames(2);
        Assert.Empty(sizes);
        (_android.IsReady, _android.Width, _android.Height) = (true, 4, 2);
        Frames(4);
        Assert.Equal([(4, 2)], sizes);

        player.Release();
        Frames(5);
        Assert.Equal(
        [
            "videoWithData System.Byte[] True", "dispose",
            $"videoWithPath {Assert.Single(Directory.GetFiles(_folder))} True", "playVideo", "copy with 5",
            "stopVideo", "releaseVideo", "free 5", "releaseSurface", "dispose"
        ], _android.Calls);
    }

    [Fact]
    public void AVideoThatEndsBeforeItsSizeWasKnownLeavesNothingToTheRenderThread()
    {
        var video = new AndroidVideoPlayer(_android);
        Assert.True(video.LoadData([1], false));
        (_android.IsReady, _android.Width, _android.Height) = (true, 4, 2);
        video.Update();
        video.Release();
        _android.Render();
        Assert.Equal("releaseVideo", _android.Calls[^1]);
    }

    [Theory]
    [InlineData("videoWithPath", "unable to load android video broken")]
    [InlineData("com.Quillon.nativevideoplayer.NativeVideoPlayer", "Unable to create android video: no class")]
    public void AClassThatFailsRefusesTheVideo(string broken, string message)
    {
        using var errors = new LogLines(Host.LogLevel.Error);
        _android.Broken = broken;
        Assert.False(new AndroidVideoPlayer(_android).LoadLocal("a.mp4", false));
        Assert.Equal([message], errors);
    }

    [Fact]
    public void OtherMachinesPlayVideosInAnotherWay()
    {
        Assert.True(AndroidVideoPlayer.IsAvailable);
        _android.Broken = "isAvailable";
        Assert.False(AndroidVideoPlayer.IsAvailable);
        (_android.Broken, _android.DrawsWithGles) = (null, false);
        Assert.False(AndroidVideoPlayer.IsAvailable);
        Assert.True(_backends.IsSupported);
        Assert.IsNotType<AndroidVideoPlayer>(_backends.Factory());
    }

    private void Frames(int count)
    {
        for (var i = 0; i < count; i++)
        {
            _backends.Update();
            _android.Render();
        }
    }
}
