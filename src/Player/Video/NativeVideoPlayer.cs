using Storvane.Host;

namespace Storvane.Player;

/// <summary>Plays videos, one at a time, by whatever means the machine has. All of it belongs to the main thread.</summary>
public sealed class NativeVideoPlayer(VideoBackends backends)
{
    private VideoBackend? _backend;
    private Action? _pendingLoaded;
    private bool _playRequested;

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

        var opening = backends.ForFile();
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

        var opening = backends.Factory();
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
        if (IsReady && backends.Enabled)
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
        if (_playRequested)
            _backend.Stop();
        _playRequested = false;
        IsReady = true;
        backends.End(this, _backend);
        _backend = null;
        Texture = null;
        ReportLoaded();
    }

    /// <summary>Called every frame while a video is loaded.</summary>
    internal void Update()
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
            if (_playRequested && backends.Enabled)
                _backend.Play();
        }
        ReportLoaded();
    }

    internal void ApplyVolume() => _backend?.SetVolume(Volume * backends.GlobalVolume);

    /// <summary>Holds a playing video, or lets it go on, whatever the scene asks of it.</summary>
    internal void SetHeld(bool held)
    {
        if (!IsPlaying)
            return;
        if (held)
            _backend!.Pause();
        else
            _backend!.Play();
    }

    private void Begin(VideoBackend opened, Action? onLoaded)
    {
        _backend = opened;
        _pendingLoaded = onLoaded;
        IsReady = false;
        ApplyVolume();
        backends.Hold(this);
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

    private static void LogFallback(VideoBackend backend, string operation) =>
        Log.Info($"NativeVideoPlayer: {operation} is not implemented by {backend.GetType().Name}, using fallback");
}
