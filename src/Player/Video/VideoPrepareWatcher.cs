using Storvane.Host;

namespace Storvane.Player;

/// <summary>Turns a decoder's state, which has to be polled, into one call when preparing has ended, well or not.</summary>
public sealed class VideoPrepareWatcher(VideoDecoder player, Action? onPrepared)
{
    private bool _done;

    /// <summary>Called every frame.</summary>
    public void Update()
    {
        if (_done || player.State == VideoState.Preparing)
            return;
        _done = true;
        if (player.State == VideoState.Failed)
            Log.Error($"WaitForPrepare {player.Error}");
        onPrepared?.Invoke();
    }
}
