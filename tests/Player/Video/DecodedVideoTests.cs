using SkiaSharp;
using Storvane.Host;
using Storvane.Tests;
using Xunit;

namespace Storvane.Player.Tests;

/// <summary>The back ends that use the host's decoder, with real files.</summary>
public sealed class DecodedVideoTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("video").FullName;
    private readonly LogLines _errors = new(LogLevel.Error);

    public DecodedVideoTests() => VideoCopy.Folder = _folder;

    public void Dispose()
    {
        _errors.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Theory]
    [InlineData(typeof(VlcVideoPlayer), "film.avi", 1)]
    [InlineData(typeof(EngineVideoPlayer), "film.mp4", 1)]
    [InlineData(typeof(EngineVideoPlayer), "film.MP4", 2)]
    public void AFileBecomesAMovingPicture(Type kind, string name, int files)
    {
        var file = Path.Combine(_folder, name);
        File.WriteAllBytes(file, Film.Make(SKColors.Red, SKColors.Blue));
        var video = (VideoBackend)Activator.CreateInstance(kind)!;
        Assert.True(video.LoadLocal(file, false));
        Assert.False(video.LoadData([1], false));

        Until(video, () => video.IsReady);
        var texture = video.Texture!;
        var version = texture.Version;
        Assert.Equal((90, 50), (texture.Width, texture.Height));
        video.Play();
        Until(video, () => texture.Version > version + 2);
        Assert.Equal(files, Directory.GetFiles(_folder).Length);

        video.Release();
        Assert.True(texture.Disposed);
    }

    [Theory]
    [InlineData(typeof(VlcVideoPlayer), "NativeVideoPlayer_VLC ")]
    [InlineData(typeof(EngineVideoPlayer), "WaitForPrepare ")]
    public void ABrokenFilmIsReadyWithoutAPictureAndLoggedOnce(Type kind, string message)
    {
        var file = Path.Combine(_folder, "film.mp4");
        File.WriteAllText(file, "no film");
        var video = (VideoBackend)Activator.CreateInstance(kind)!;
        Assert.True(video.LoadLocal(file, false));
        Until(video, () => video.IsReady);
        video.Update();
        Assert.Null(video.Texture);
        Assert.StartsWith(message, Assert.Single(_errors));
        video.Release();
    }

    [Fact]
    public void OnlySomeAddressesCanBeOpened()
    {
        Assert.False(new VlcVideoPlayer().LoadUrl("http://127.0.0.1:1/film.mp4", false));
        Assert.False(new EngineVideoPlayer().LoadUrl("http://127.0.0.1:1/film.mp4?part=1", false));
        var video = new EngineVideoPlayer();
        Assert.True(video.LoadUrl("http://127.0.0.1:1/film.mp4", false));
        video.Release();
    }

    private static void Until(VideoBackend video, Func<bool> condition) => Patience.Until(() =>
    {
        video.Update();
        return condition();
    });
}
