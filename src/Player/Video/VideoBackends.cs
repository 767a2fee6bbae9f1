using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Picks the way in which this machine plays videos, and holds all videos of a story: their volume, their pauses, their frames.
/// </summary>
public sealed class VideoBackends : IModule, IDisposable
{
    /// <summary>How many frames a back end lives on after its video has ended, because its last picture may still be drawn.</summary>
    private const int FramesToRelease = 4;

    /// <summary>In the order in which they are tried, once.</summary>
    private static readonly (string Name, Func<bool> IsAvailable, Func<VideoBackend> Create)[] Kinds =
    [
        ("Android", () => AndroidVideoPlayer.IsAvailable, () => new AndroidVideoPlayer(AndroidVideoPlayer.Bridge!)),
        ("VLC", () => VlcVideoPlayer.IsAvailable, () => new VlcVideoPlayer()),
        ("Apple", () => AppleVideoPlayer.IsAvailable, () => new AppleVideoPlayer()),
        ("Vantor", () => true, () => new EngineVideoPlayer()),
    ];

    private readonly List<NativeVideoPlayer> _live = [];
    private readonly List<(VideoBackend Backend, int Frames)> _ending = [];
    private bool _engineForced;

    /// <summary>The reader's volume, over that of every player.</summary>
    public float GlobalVolume
    {
        get;
        set
        {
            field = value;
            _live.ForEach(player => player.ApplyVolume());
        }
    } = 1;

    /// <summary>Turning it off pauses all videos along with the story; turning it on resumes them.</summary>
    public bool Enabled
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            _live.ForEach(player => player.SetHeld(!value));
        }
    } = true;

    /// <summary>Whether this machine can play videos at all.</summary>
    public bool IsSupported => Factory != Kinds[^1].Create || VideoDecoder.Obstacle is null;

    /// <summary>Makes all videos that come as files or addresses play through <see cref="EngineVideoPlayer"/>.</summary>
    public bool UseEngineBackend
    {
        get => _engineForced || Factory == Kinds[^1].Create;
        set => _engineForced = value;
    }

    /// <summary>Makes a back end of the kind that this machine has.</summary>
    internal Func<VideoBackend> Factory
    {
        get => field ??= ChooseKind();
        set;
    } = null!;

    /// <summary>One frame of all videos.</summary>
    public void Update()
    {
        // Callbacks may load and release others meanwhile.
        foreach (var player in _live.ToArray())
            player.Update();

        for (var i = _ending.Count - 1; i >= 0; i--)
        {
            var (backend, frames) = _ending[i];
            _ending[i] = (backend, --frames);
            if (frames > 0)
                continue;
            _ending.RemoveAt(i);
            backend.Release();
        }
    }

    /// <summary>Ends all videos. To be called when nothing is drawn any more.</summary>
    public void Dispose()
    {
        foreach (var player in _live.ToArray())
            player.Release();
        foreach (var (backend, _) in _ending)
            backend.Release();
        _ending.Clear();
    }

    void IModule.ApplySettings(EngineSettings settings) => GlobalVolume = settings.mainVolume;

    internal VideoBackend ForFile() => _engineForced ? new EngineVideoPlayer() : Factory();

    internal void Hold(NativeVideoPlayer player) => _live.Add(player);

    /// <summary>Lets go of a player whose video is over.</summary>
    internal void End(NativeVideoPlayer player, VideoBackend backend)
    {
        _live.Remove(player);
        _ending.Add((backend, FramesToRelease));
    }

    private static Func<VideoBackend> ChooseKind()
    {
        var kind = Kinds.First(kind => kind.IsAvailable());
        Log.Info($"NativeVideoPlayer: using {kind.Name} implementation");
        return kind.Create;
    }
}
