using Storvane.Host;
using Xunit;

namespace Storvane.Player.Tests;

public sealed class NativeVideoPlayerTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("video").FullName;
    private readonly string _file;
    private readonly List<string> _calls = [];
    private readonly NativeVideoPlayer _player = new();
    private readonly Func<VideoBackend> _before = NativeVideoPlayer.Factory;
    private FakeVideo _video = null!;

    public NativeVideoPlayerTests()
    {
        _file = Path.Combine(_folder, "a.mp4");
        File.WriteAllBytes(_file, [1]);
        VideoCopy.Folder = _folder;
        NativeVideoPlayer.Factory = () => _video = new FakeVideo(_calls);
    }

    public void Dispose()
    {
        _player.Release();
        NativeVideoPlayer.Factory = _before;
        NativeVideoPlayer.GlobalVolume = 1;
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void ItPlaysAsSoonAsThereIsAPictureAndFreesItWhenNothingDrawsItAnyMore()
    {
        Assert.True(_player.Load(_file, true, () => _calls.Add($"loaded {_player.Width}×{_player.Height}")));
        _player.Play();
        NativeVideoPlayer.UpdateAll();
        Assert.Equal(["a.mp4 True", "volume 1", "update"], _calls);

        _video.Prepared = true;
        _video.Picture = Texture.FromPixels(2, 1, new byte[6]);
        NativeVideoPlayer.UpdateAll();
        NativeVideoPlayer.UpdateAll();
        Assert.Equal(["update", "play", "loaded 2×1", "update"], _calls[3..]);

        _calls.Clear();
        _player.Release();
        for (var frame = 1; frame < 4; frame++)
            NativeVideoPlayer.UpdateAll();
        Assert.Equal(["stop"], _calls);
        NativeVideoPlayer.UpdateAll();
        NativeVideoPlayer.UpdateAll();
        Assert.Equal(["stop", "release"], _calls);
    }

    [Fact]
    public void WhoeverWaitsForAVideoHearsOnceWhateverHappens()
    {
        var heard = new List<string>();

        Assert.False(_player.Load("", false, () => heard.Add("empty")));
        Assert.False(_player.Load((byte[]?)null, false, () => heard.Add("no bytes")));
        Assert.False(_player.Load(Path.Combine(_folder, "none.mp4"), false, () => heard.Add("no file")));
        Assert.False(_player.Load("https://example.com/a.mp4", false, () => heard.Add("address")));
        Assert.Equal(["no bytes", "no file", "address"], heard);

        _player.Load(_file, false, () => heard.Add("first"));
        _player.Load(_file, false, () => heard.Add($"second {_player.Texture is null}"));
        Assert.Equal("first", heard[^1]);
        _video.Prepared = true;
        NativeVideoPlayer.UpdateAll();
        NativeVideoPlayer.UpdateAll();
        Assert.Equal(["first", "second True"], heard[3..]);
    }

    [Fact]
    public void WishesBeforeTheFirstPictureDontReachTheBackEnd()
    {
        _player.Load(_file, false, null);
        _player.Play();
        _player.Pause();
        _video.Prepared = true;
        _video.Picture = Texture.FromPixels(1, 1, new byte[3]);
        NativeVideoPlayer.UpdateAll();
        _player.Play();
        _player.Play();
        _player.Stop();
        _player.Pause();
        Assert.Equal(["play", "stop"], _calls[3..]);
    }

    [Fact]
    public void EveryVideoFollowsTheReadersVolume()
    {
        _player.Volume = 0.5f;
        _player.Load(_file, false, null);
        NativeVideoPlayer.GlobalVolume = 0.5f;
        Assert.Equal(["volume 0.5", "volume 0.25"], _calls[1..]);
    }

    [Fact]
    public void BytesBecomeOneFileWhichIsMendedWhenItWasCut()
    {
        byte[] video = [1, 2, 3];
        Assert.True(_player.Load(video, false, null));
        var copy = Path.Combine(_folder, "5289df737df57326fcdd22597afb1fac.mp4");
        Assert.Equal(video, File.ReadAllBytes(copy));

        File.WriteAllBytes(copy, [1]);
        Assert.True(_player.Load(video, false, null));
        Assert.Equal(video, File.ReadAllBytes(copy));

        var heard = 0;
        VideoCopy.Folder = _file;
        Assert.False(_player.Load([4], false, () => heard++));
        Assert.Equal(1, heard);
    }

    private sealed class FakeVideo(List<string> calls) : VideoBackend
    {
        public bool Prepared { get; set; }
        public Texture? Picture { get; set; }

        public override Texture? Texture => Picture;
        public override bool IsReady => Prepared;

        public override bool LoadLocal(string path, bool loop)
        {
            calls.Add($"{Path.GetFileName(path)} {loop}");
            return true;
        }

        public override void SetVolume(float volume) => calls.Add($"volume {volume}");
        public override void Play() => calls.Add("play");
        public override void Pause() => calls.Add("pause");
        public override void Stop() => calls.Add("stop");
        public override void Update() => calls.Add("update");
        public override void Release() => calls.Add("release");
    }
}
