using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Plays a video through the device's own player. Pictures never pass through here: the render thread copies them from one texture
/// to another, in steps that are queued each frame.
/// </summary>
public sealed class AndroidVideoPlayer(AndroidVideoPlayer.Device device) : VideoBackend
{
    private volatile IAndroidVideo? _video;
    private volatile IAndroidVideo? _releasedVideo;
    private volatile IFrameCopier? _copier;
    private volatile int _copy;

    /// <summary>Steps that are still queued when this is off do nothing.</summary>
    private volatile bool _registered;

    private Texture? _texture;
    private bool _prepared;
    private int _width = -1, _height = -1;

    /// <summary>What a program for Android supplies, with a queue to its render thread. Elsewhere there is none.</summary>
    public sealed record Device(Func<IAndroidVideo?> CreateVideo, Func<IFrameCopier> CreateCopier, Action<Action> OnRenderThread);

    public static Device? CurrentDevice { get; set; }

    public static bool IsAvailable => CurrentDevice is not null;

    public override Texture? Texture => _texture;

    public override bool LoadLocal(string path, bool loop) => Load(video => video.OpenPath(path, loop));

    public override bool LoadData(byte[] data, bool loop) => Load(video => video.OpenData(data, loop));

    public override void Play() => _video?.Play();

    public override void Pause() => _video?.Pause();

    public override void Stop() => _video?.Stop();

    public override void Update()
    {
        if (_video is not { } current)
            return;
        if (!_prepared && !(_prepared = Try(() => current.IsReady)))
            return;
        if (_height <= 0 && !FindSize(current))
            return;

        if (_texture is null && _copy >= 1)
            _texture = _copier!.Wrap(_copy, _width, _height);
        Queue(CopyPicture);
    }

    public override void Release()
    {
        var ending = false;
        if (_video is { } current)
        {
            _releasedVideo = current;
            try
            {
                current.Release();
            }
            catch (Exception error)
            {
                Log.Error($"unable to release android video {error.Message}");
            }
            _video = null;
            ending = _copier is not null;
            if (ending)
                Queue(EndCopying);
        }
        _texture?.Dispose();
        _texture = null;
        if (!ending)
            _registered = false;
    }

    private bool Load(Func<IAndroidVideo, bool> open)
    {
        if (CreateVideo() is not { } created)
            return false;
        try
        {
            if (open(created))
            {
                _video = created;
                _registered = true;
                return true;
            }
        }
        catch (Exception error)
        {
            Log.Error($"unable to load android video {error.Message}");
        }
        created.Dispose();
        return false;
    }

    private IAndroidVideo? CreateVideo()
    {
        try
        {
            var created = device.CreateVideo();
            if (created is null)
                Log.Error("Unable to create android video class");
            return created;
        }
        catch (Exception error)
        {
            Log.Error($"Unable to create android video: {error.Message}");
            return null;
        }
    }

    /// <summary>True when copying can go on in this frame; the frame that starts it waits for the next.</summary>
    private bool FindSize(IAndroidVideo current)
    {
        try
        {
            _width = current.Width;
            if (_width < 0)
                return false;
            _height = current.Height;
            if (_height < 0)
                return false;
            if (_copier is not null || _width == 0 || _height == 0)
                return true;
            Queue(BeginCopying);
            Log.Info("Called to create Blit");
        }
        catch (Exception error)
        {
            Log.Error($"NativeVideoPlayer.Update {error.Message}");
        }
        return false;
    }

    private void Queue(Action step) => device.OnRenderThread(() =>
    {
        if (_registered)
            step();
    });

    private void BeginCopying()
    {
        if (_copier is not null || _video is not { } current)
            return;
        var source = Try(current.CreateTexture);
        var created = device.CreateCopier();
        _copier = created;
        _copy = created.Initialize(_width, _height, source);
    }

    private void CopyPicture()
    {
        if (_copier is { } current && _video is { } source && Try(source.UpdateTexture))
            current.Copy();
    }

    private void EndCopying()
    {
        _registered = false;
        if (Interlocked.Exchange(ref _releasedVideo, null) is not { } released)
            return;
        _copier?.Dispose();
        _copier = null;
        Try(() =>
        {
            released.ReleaseTexture();
            return true;
        });
        released.Dispose();
    }

    /// <summary>The device's objects may fail at any time; then the answer is "not now".</summary>
    private static T? Try<T>(Func<T> call)
    {
        try
        {
            return call();
        }
        catch (Exception)
        {
            return default;
        }
    }
}
