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
    public void ItShowsAPictureOnceItsSizeIsKnownAndFreesAllInOrder()
    {
        Assert.False(_player.LoadUrl("https://example.com/a.mp4", true));
        Assert.True(_player.LoadLocal("a.mp4", true));
        Frames();
        Assert.Null(_player.Texture);
        (_device.IsReady, _device.Width, _device.Height) = (true, 4, 2);
        Frames();
        Assert.Equal((4, 2), (_player.Texture!.Width, _player.Texture.Height));

        // What is still queued when the video ends must not touch what is gone.
        _player.Update();
        _player.Release();
        Assert.Null(_player.Texture);
        Render();
        _player.Update();
        Render();
        Assert.Equal(["decoder", "copier", "texture", "video"], _device.Freed);
    }

    [Fact]
    public void AVideoThatEndsBeforeItsSizeWasKnownLeavesNothingToTheRenderThread()
    {
        _player.LoadData([1], false);
        (_device.IsReady, _device.Width, _device.Height) = (true, 4, 2);
        _player.Update();
        _player.Release();
        Render();
        Assert.Equal(["decoder"], _device.Freed);
    }

    [Fact]
    public void ADeviceThatFailsRefusesTheVideo()
    {
        _device.Refuses = true;
        Assert.False(_player.LoadLocal("a.mp4", false));
        Assert.Equal(["video"], _device.Freed);

        var without = new AndroidVideoPlayer.Device(() => throw new InvalidOperationException("no class"), () => _device, _render.Enqueue);
        Assert.False(new AndroidVideoPlayer(without).LoadLocal("a.mp4", false));
    }

    private void Frames()
    {
        for (var i = 0; i < 5; i++)
        {
            _player.Update();
            Render();
        }
    }

    private void Render()
    {
        while (_render.TryDequeue(out var step))
            step();
    }

    private sealed class FakeDevice : IAndroidVideo, IFrameCopier
    {
        private bool _copies;

        public List<string> Freed { get; } = [];
        public bool Refuses { get; set; }
        public bool IsReady { get; set; }
        public int Width { get; set; } = -1;
        public int Height { get; set; } = -1;

        public bool OpenPath(string path, bool loop) => !Refuses;
        public bool OpenData(byte[] data, bool loop) => !Refuses;
        public void Play() { }
        public void Pause() { }
        public void Stop() { }
        public void Release() => Freed.Add("decoder");
        public int CreateTexture() => 7;
        public bool UpdateTexture() => true;
        public void ReleaseTexture() => Freed.Add("texture");
        public void Copy() => Assert.True(_copies);
        public Texture Wrap(int texture, int width, int height) => Texture.FromPixels(width, height, new byte[width * height * 3]);

        public int Initialize(int width, int height, int source)
        {
            _copies = true;
            return 1;
        }

        void IDisposable.Dispose()
        {
            Freed.Add(_copies ? "copier" : "video");
            _copies = false;
        }
    }
}
