using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Plays videos, one at a time, by whatever means the machine has. All of it belongs to the main thread, and
/// <see cref="UpdateAll"/> has to run every frame.
/// </summary>
public sealed class NativeVideoPlayer
{
    /// <summary>How many frames a back end lives on after its video has ended, because its last picture may still be drawn.</summary>
    private const int FramesToRelease = 4;

    private static readonly List<NativeVideoPlayer> Live = [];
    private static readonly List<(VideoBackend Backend, int Frames)> Ending = [];

    /// <summary>In the order in which they are tried, once for the whole run.</summary>
    private static readonly (string Name, Func<bool> IsAvailable, Func<VideoBackend> Create)[] Kinds =
    [
        ("Android", () => AndroidVideoPlayer.IsAvailable, () => new AndroidVideoPlayer(AndroidVideoPlayer.Bridge!)),
        ("VLC", () => VlcVideoPlayer.IsAvailable, () => new VlcVideoPlayer()),
        ("Apple", () => AppleVideoPlayer.IsAvailable, () => new AppleVideoPlayer()),
        ("Vantor", () => true, () => new EngineVideoPlayer()),
    ];

    private static bool _engineForced;

    private VideoBackend? _backend;
    private Action? _pendingLoaded;
    private bool _playRequested;

    /// <summary>The reader's volume, over that of every player.</summary>
    public static float GlobalVolume
    {
        get;
        set
        {
            field = value;
            foreach (var player in Live)
                player.ApplyVolume();
        }
    } = 1;

    /// <summary>Turning it off pauses all videos along with the story; turning it on resumes them.</summary>
    public static bool Enabled
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            foreach (var backend in Live.Where(player => player.IsPlaying).Select(player => player._backend!))
            {
                if (value)
                    backend.Play();
                else
                    backend.Pause();
            }
        }
    } = true;

    /// <summary>Whether this machine can play videos at all.</summary>
    public static bool IsSupported => Factory != Kinds[^1].Create || VideoDecoder.Obstacle is null;

    /// <summary>Makes all videos that come as files or addresses play through <see cref="EngineVideoPlayer"/>.</summary>
    public static bool UseEngineBackend
    {
        get => _engineForced || Factory == Kinds[^1].Create;
        set => _engineForced = value;
    }

    /// <summary>Makes a back end of the kind that this machine has.</summary>
    internal static Func<VideoBackend> Factory
    {
        get => field ??= ChooseKind();
        set;
    } = null!;

    public bool IsLoaded => _backend is not null;

    public bool IsReady { get; private set; } = true;

    public bool IsPlaying => _playRequested && IsReady;

    /// <summary>The moving picture, from the moment the video is ready.</summary>
    public Texture? Texture { get; private set; }

    public int Width => Texture is { Disposed: false } ? Texture.Width : 0;

    public int Height => Texture is { Disposed: false } ? Texture.Height : 0;

    public float Volume
    {
        get;
        set
        {
            field = value;
            ApplyVolume();
        }
    } = 1;

    /// <summary>
    /// Opens a file, or an http or https address, in place of the present video. False when it can't be played.
    /// The call <paramref name="onLoaded"/> comes when there is a <see cref="Texture"/>, or when there won't be one.
    /// </summary>
    public bool Load(string? source, bool loop, Action? onLoaded)
    {
        Release();
        if (string.IsNullOrEmpty(source))
            return false;

        var opening = _engineForced ? new EngineVideoPlayer() : Factory();
        bool accepted;
        if (VideoDecoder.IsAddress(source))
        {
            accepted = opening.LoadUrl(source, loop);
            if (!accepted)
                LogFallback(opening, nameof(VideoBackend.LoadUrl));
        }
        else
            accepted = File.Exists(source) && opening.LoadLocal(source, loop);

        if (accepted)
            Begin(opening, onLoaded);
        else
            onLoaded?.Invoke();
        return accepted;
    }

    /// <summary>Opens a video that is in memory, if need be through a temporary file.</summary>
    public bool Load(byte[]? data, bool loop, Action? onLoaded)
    {
        Release();
        if (data is null)
        {
            onLoaded?.Invoke();
            return false;
        }

        var opening = Factory();
        if (opening.LoadData(data, loop))
        {
            Begin(opening, onLoaded);
            return true;
        }

        LogFallback(opening, nameof(VideoBackend.LoadData));
        opening.Release();
        try
        {
            return Load(VideoCopy.Make(data), loop, onLoaded);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error("NativeVideoPlayer: the video can't be written to a temporary file", error);
            onLoaded?.Invoke();
            return false;
        }
    }

    /// <summary>Starts or goes on, as soon as the video is ready.</summary>
    public void Play()
    {
        if (_playRequested || _backend is null)
            return;
        _playRequested = true;
        if (IsReady && Enabled)
            _backend.Play();
    }

    public void Pause() => EndPlaying(backend => backend.Pause());

    /// <summary>Stops the video and goes back to its start.</summary>
    public void Stop() => EndPlaying(backend => backend.Stop());

    /// <summary>Ends the video. The player can load another one.</summary>
    public void Release()
    {
        if (_backend is null)
            return;
        Live.Remove(this);
        if (_playRequested)
            _backend.Stop();
        _playRequested = false;
        IsReady = true;
        Ending.Add((_backend, FramesToRelease));
        _backend = null;
        Texture = null;
        ReportLoaded();
    }

    /// <summary>One frame of all videos.</summary>
    public static void UpdateAll()
    {
        // Callbacks may load and release others meanwhile.
        foreach (var player in Live.ToArray())
            player.Update();

        for (var i = Ending.Count - 1; i >= 0; i--)
        {
            var (backend, frames) = Ending[i];
            Ending[i] = (backend, --frames);
            if (frames > 0)
                continue;
            Ending.RemoveAt(i);
            backend.Release();
        }
    }

    private void Begin(VideoBackend opened, Action? onLoaded)
    {
        _backend = opened;
        _pendingLoaded = onLoaded;
        IsReady = false;
        ApplyVolume();
        Live.Add(this);
    }

    private void Update()
    {
        if (_backend is null)
            return;
        _backend.Update();
        if (IsReady || !_backend.IsReady)
            return;
        Texture = _backend.Texture;
        if (Texture is not null)
        {
            IsReady = true;
            if (_playRequested && Enabled)
                _backend.Play();
        }
        ReportLoaded();
    }

    private void ReportLoaded()
    {
        var report = _pendingLoaded;
        _pendingLoaded = null;
        report?.Invoke();
    }

    private void EndPlaying(Action<VideoBackend> end)
    {
        if (!_playRequested || _backend is null)
            return;
        _playRequested = false;
        if (IsReady)
            end(_backend);
    }

    private void ApplyVolume() => _backend?.SetVolume(Volume * GlobalVolume);

    private static void LogFallback(VideoBackend backend, string operation) =>
        Log.Info($"NativeVideoPlayer: {operation} is not implemented by {backend.GetType().Name}, using fallback");

    private static Func<VideoBackend> ChooseKind()
    {
        var kind = Kinds.First(kind => kind.IsAvailable());
        Log.Info($"NativeVideoPlayer: using {kind.Name} implementation");
        return kind.Create;
    }
}
