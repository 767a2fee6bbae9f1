using Storvane.Host;

namespace Storvane.Player;

/// <summary>Plays files and addresses whose name ends in ".mp4"; other files through a copy that is named so.</summary>
public sealed class EngineVideoPlayer : DecodedVideo
{
    private VideoPrepareWatcher? _watcher;
    private bool _ready = true;

    public override bool IsReady => _ready;

    public override bool LoadLocal(string path, bool loop)
    {
        if (Path.GetExtension(path) == ".mp4")
            return Load(path, loop);
        if (!File.Exists(path))
            return false;
        try
        {
            return Load(VideoCopy.Make(File.ReadAllBytes(path)), loop);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"NativeVideoPlayer_Vantor unable to copy video: {error.Message}");
            return false;
        }
    }

    public override bool LoadUrl(string url, bool loop) => Path.GetExtension(url) == ".mp4" && Load(url, loop);

    public override void Update()
    {
        base.Update();
        _watcher?.Update();
    }

    private bool Load(string source, bool loop)
    {
        // Not logged for each video: the choice of a back end has logged it once.
        if (VideoDecoder.Obstacle is not null)
            return false;
        _ready = false;
        _watcher = new VideoPrepareWatcher(Open(source, loop), () => _ready = true);
        return true;
    }
}
