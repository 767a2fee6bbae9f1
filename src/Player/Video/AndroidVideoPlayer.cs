using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Plays a video through the device's own player. Pictures never pass through here: the render thread copies them from one texture
/// to another, in steps that are queued each frame.
/// </summary>
public sealed class AndroidVideoPlayer(AndroidVideoPlayer.Device device) : VideoBackend
{
    private volatile IAndroidVideo? video;
    private volatile IAndroidVideo? releasedVideo;
    private volatile IFrameCopier? copier;
    private volatile int copy;

    /// <summary>Steps that are still queued when this is off do nothing.</summary>
    private volatile bool registered;

    private Texture? texture;
    private bool prepared;
    private int width = -1, height = -1;

    /// <summary>What a program for Android supplies, with a queue to its render thread. Elsewhere there is none.</summary>
    public sealed record Device(Func<IAndroidVideo?> CreateVideo, Func<IFrameCopier> CreateCopier, Action<Action> OnRenderThread);

    public static Device? CurrentDevice { get; set; }

    public static bool IsAvailable => CurrentDevice is not null;

    public override Texture? Texture => texture;

    public override bool LoadLocal(string path, bool loop) => Load(video => video.OpenPath(path, loop));

    public override bool LoadData(byte[] data, bool loop) => Load(video => video.OpenData(data, loop));

    public override void Play() => video?.Play();

    public override void Pause() => video?.Pause();

    public override void Stop() => video?.Stop();

    public override void Update()
    {
        if (video is not { } current)
            return;
        if (!prepared && !(prepared = Try(() => current.IsReady)))
            return;
        if (height <= 0 && !FindSize(current))
            return;

        if (texture is null && copy >= 1)
            texture = copier!.Wrap(copy, width, height);
        Queue(CopyPicture);
    }

    public override void Release()
    {
        var ending = false;
        if (video is { } current)
        {
            releasedVideo = current;
            try
            {
                current.Release();
            }
            catch (Exception error)
            {
                Log.Error($"unable to release android video {error.Message}");
            }
            video = null;
            ending = copier is not null;
            if (ending)
                Queue(EndCopying);
        }
        texture?.Dispose();
        texture = null;
        if (!ending)
            registered = false;
    }

    private bool Load(Func<IAndroidVideo, bool> open)
    {
        if (CreateVideo() is not { } created)
            return false;
        try
        {
            if (open(created))
            {
                video = created;
                registered = true;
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
            width = current.Width;
            if (width < 0)
                return false;
            height = current.Height;
            if (height < 0)
                return false;
            if (copier is not null || width == 0 || height == 0)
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
        if (registered)
            step();
    });

    private void BeginCopying()
    {
        if (copier is not null || video is not { } current)
            return;
        var source = Try(current.CreateTexture);
        var created = device.CreateCopier();
        copier = created;
        copy = created.Initialize(width, height, source);
    }

    private void CopyPicture()
    {
        if (copier is { } current && video is { } source && Try(source.UpdateTexture))
            current.Copy();
    }

    private void EndCopying()
    {
        registered = false;
        if (Interlocked.Exchange(ref releasedVideo, null) is not { } released)
            return;
        copier?.Dispose();
        copier = null;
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
