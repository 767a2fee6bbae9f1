using Storvane.Host;

namespace Storvane.Player;

/// <summary>Plays local files through libVLC.</summary>
public sealed class VlcVideoPlayer : DecodedVideo
{
    private static readonly Lazy<bool> Available = new(Probe);
    private bool _failed;

    /// <summary>Whether the library is there with all that is needed of it. If not, the log says so, once.</summary>
    public static bool IsAvailable => Available.Value;

    public override bool IsReady => _failed || Texture is not null;

    public override bool LoadLocal(string path, bool loop)
    {
        if (!IsAvailable)
            return false;
        Open(path, loop);
        return true;
    }

    public override void Update()
    {
        base.Update();
        if (_failed || Decoder?.State != VideoState.Failed)
            return;
        _failed = true;
        Log.Error($"NativeVideoPlayer_VLC {Decoder.Error}");
    }

    private static bool Probe()
    {
        switch (VideoDecoder.Obstacle)
        {
            case null:
                return true;
            case EntryPointNotFoundException missing:
                Log.Warn($"NativeVideoPlayer_VLC: required function not found in NativeVideoPlayer library: {missing.Message}");
                return false;
            case var obstacle:
                Log.Warn($"NativeVideoPlayer_VLC Library not found: {obstacle.Message}");
                return false;
        }
    }
}
