using Storvane.Host;
using Xunit;

namespace Storvane.Player.Tests;

public class AndroidVideoPlayerTests
{
    private readonly Queue<Action> _render = new();
    private readonly FakeDevice _device = new();
    private readonly AndroidVideoPlayer _player;

    public AndroidVideoPlayerTests() => _player = new(new(() => _device, () => _device, _render.Enqueue));

    [Fact]
    public void PicturesAreCopiedOnTheRenderThreadFromTheFirstKnownSizeToTheRelease()
    {
        Assert.False(_player.LoadUrl("https://example.com/a.mp4", true));
        Assert.True(_player.LoadLocal("a.mp4", true));
        Frame();
        Assert.Empty(_device.Calls);

        _device.IsReady = true;
        Frame();
        Assert.Empty(_device.Calls);
        (_device.Width, _device.Height) = (0, 0);
        Frame();
        Assert.Empty(_device.Calls);

        (_device.Width, _device.Height) = (4, 2);
        Frame();
        Assert.Equal(["create texture", "copier 4×2 from 7"], _device.Calls);
        Assert.False(_player.IsReady);

        Frame();
        Assert.True(_player.IsReady);
        Assert.Equal(4, _player.Texture!.Width);
        _device.HasPicture = false;
        Frame();
        Assert.Equal(["copy"], _device.Calls[2..]);

        // What is still queued when the video ends must not touch what is gone.
        _player.Update();
        _player.Release();
        Assert.Null(_player.Texture);
        _device.HasPicture = true;
        Render();
        Assert.Equal(["release", "copier gone", "release texture", "video gone"], _device.Calls[3..]);
    }

    [Fact]
    public void AVideoThatEndsBeforeItsSizeWasKnownLeavesNothingToTheRenderThread()
    {
        _player.LoadData([1], false);
        (_device.IsReady, _device.Width, _device.Height) = (true, 4, 2);
        _player.Update();
        _player.Release();
        Render();
        Assert.Equal(["release"], _device.Calls);
    }

    [Fact]
    public void ADeviceThatFailsRefusesTheVideo()
    {
        _device.Refuses = true;
        Assert.False(_player.LoadLocal("a.mp4", false));
        Assert.Equal(["video gone"], _device.Calls);

        var without = new AndroidVideoPlayer.Device(() => throw new InvalidOperationException("no class"), () => _device, _render.Enqueue);
        Assert.False(new AndroidVideoPlayer(without).LoadLocal("a.mp4", false));
    }

    private void Frame()
    {
        _player.Update();
        Render();
    }

    private void Render()
    {
        while (_render.TryDequeue(out var step))
            step();
    }

    private sealed class FakeDevice : IAndroidVideo, IFrameCopier
    {
        private bool _copierGone;

        public List<string> Calls { get; } = [];
        public bool Refuses { get; set; }
        public bool HasPicture { get; set; } = true;
        public bool IsReady { get; set; }
        public int Width { get; set; } = -1;
        public int Height { get; set; } = -1;

        public bool OpenPath(string path, bool loop) => !Refuses;
        public bool OpenData(byte[] data, bool loop) => !Refuses;
        public void Play() => Calls.Add("play");
        public void Pause() => Calls.Add("pause");
        public void Stop() => Calls.Add("stop");
        public void Release() => Calls.Add("release");
        public bool UpdateTexture() => HasPicture;
        public void ReleaseTexture() => Calls.Add("release texture");
        public void Copy() => Calls.Add("copy");
        public Texture Wrap(int texture, int width, int height) => Texture.FromPixels(width, height, new byte[width * height * 3]);

        public int CreateTexture()
        {
            Calls.Add("create texture");
            return 7;
        }

        public int Initialize(int width, int height, int source)
        {
            Calls.Add($"copier {width}×{height} from {source}");
            return 1;
        }

        public void Dispose()
        {
            Calls.Add(_copierGone || Calls is not [.., "release"] ? "video gone" : "copier gone");
            _copierGone = true;
        }
    }
}
