using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Plays a video through a Java class that comes with the program for Android. Pictures never pass through here: the render thread
/// copies them from one texture to another, in steps that are queued each frame.
/// </summary>
public sealed class AndroidVideoPlayer(IAndroidBridge bridge) : VideoBackend
{
    private const string ClassName = "com.Quillon.nativevideoplayer.NativeVideoPlayer";

    private volatile IAndroidObject? _video;
    private volatile IAndroidObject? _releasedVideo;
    private volatile FrameCopier? _copier;
    private volatile int _copy;

    /// <summary>Steps that are still queued when this is off do nothing.</summary>
    private volatile bool _registered;

    private Texture? _texture;
    private bool _prepared;
    private int _width = -1, _height = -1;

    /// <summary>Set by a program for Android before its first video. Elsewhere there is none.</summary>
    public static IAndroidBridge? Bridge { get; set; }

    public static bool IsAvailable =>
        Bridge is { DrawsWithGles: true } bridge && Try(() => bridge.CallStatic<bool>(ClassName, "isAvailable"));

    public override Texture? Texture => _texture;

    public override bool LoadLocal(string path, bool loop) => Load("videoWithPath", path, loop);

    public override bool LoadData(byte[] data, bool loop) => Load("videoWithData", data, loop);

    public override void Play() => _video?.Call("playVideo");

    public override void Pause() => _video?.Call("pauseVideo");

    public override void Stop() => _video?.Call("stopVideo");

    public override void Update()
    {
        if (_video is not { } current)
            return;
        if (!_prepared && !(_prepared = Try(() => current.Call<bool>("isReady"))))
            return;
        if (_height <= 0 && !FindSize(current))
            return;

        if (_texture is null && _copy >= 1)
            _texture = bridge.Wrap(_copy, _width, _height);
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
                current.Call("releaseVideo");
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

    private bool Load(string method, object source, bool loop)
    {
        if (CreateVideo() is not { } created)
            return false;
        try
        {
            if (created.Call<bool>(method, source, loop))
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

    private IAndroidObject? CreateVideo()
    {
        try
        {
            var created = bridge.Create(ClassName);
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
    private bool FindSize(IAndroidObject current)
    {
        try
        {
            _width = current.Call<int>("getVideoWidth");
            if (_width < 0)
                return false;
            _height = current.Call<int>("getVideoHeight");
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

    private void Queue(Action step) => bridge.OnRenderThread(() =>
    {
        try
        {
            if (_registered)
                step();
        }
        catch (Exception error)
        {
            Log.Error("The picture of an android video can't be copied", error);
        }
    });

    private void BeginCopying()
    {
        if (_copier is not null || _video is not { } current)
            return;
        var source = Try(() => current.Call<int>("createGLESTexture"));
        var created = new FrameCopier(bridge);
        _copier = created;
        _copy = created.Initialize(_width, _height, source);
    }

    private void CopyPicture()
    {
        if (_copier is { } current && _video is { } source && Try(() => source.Call<bool>("updateGLES")))
            current.Copy();
    }

    private void EndCopying()
    {
        _registered = false;
        if (Interlocked.Exchange(ref _releasedVideo, null) is not { } released)
            return;
        _copier?.Dispose();
        _copier = null;
        using (released)
            released.Call("releaseSurface");
    }

    /// <summary>The video's object may fail at any time; then the answer is "not now".</summary>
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
