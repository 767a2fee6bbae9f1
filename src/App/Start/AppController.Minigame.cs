using Storvane.Host;
using Storvane.Player;
using Storvane.Service;

namespace Storvane.App;

public sealed partial class AppController
{
    private CancellationTokenSource _nextPlay = new();

    /// <summary>
    /// The last round of the minigame, with the balances before and after it. It is kept because a reader who leaves the game in the middle
    /// of a round sees its end the next time.
    /// </summary>
    private (UserStatusView? Before, MinigameStartResult Result, UserStatusView? After)? _round;

    /// <summary>Shows the minigame in the menu, if the service names one that this program has.</summary>
    private void OpenMinigame(MinigameStatus? status)
    {
        if (status?.Game is not { } name || !_minigames.GetNames().Contains(name))
        {
            _menu.SetMinigames(0, null);
            return;
        }
        SetPlayAvailable(status.IsAvailable, status.AvailableAt);
        _menu.SetMinigames(status.Badge ? 1 : 0, () => Play(name));
    }

    /// <summary>Lets the reader play now, or as soon as it is time; a time of 0 means not before another start.</summary>
    private void SetPlayAvailable(bool available, int availableAt)
    {
        _nextPlay.Cancel();
        _nextPlay = new CancellationTokenSource();
        var next = DateTimeOffset.FromUnixTimeSeconds(availableAt);
        _minigames.SetAvailable(available, availableAt > 0 ? next : null);
        if (!available && availableAt > 0)
            MainThread.LetRun(Wait(_nextPlay.Token));

        async Task Wait(CancellationToken newer)
        {
            while (next > DateTimeOffset.UtcNow)
                await _host.Loop.Delay(1, newer);
            _minigames.SetAvailable(true);
        }
    }

    /// <summary>After a round failed: fetches the balances and the time of the next round, in case only the answer got lost.</summary>
    private async Task LearnOfRound()
    {
        try
        {
            var (game, status) = await _client.GetMinigameStatus();
            if (game is not null)
                SetPlayAvailable(game.IsAvailable, game.AvailableAt);
            await ApplyStatus(status, tellGain: true);
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            Log.Warn($"The balances after a failed round can't be fetched: {error.Message}");
        }
    }

    private void Play(string name)
    {
        _menu.HideMenu();
        _crash.SetUi("mg");
        _player.Engine.Enabled = _player.DrawsScene = false;
        _minigames.StartGame(name, BeginRound, BookRound, Leave);

        async Task<MinigameStartResult> BeginRound()
        {
            try
            {
                var (result, after) = await _client.RequestMinigameStart();
                _round = (_menu.LastStatus, result, after);
                return result;
            }
            catch (Exception error) when (error is not OperationCanceledException)
            {
                await _loading.ShowNetworkError(error);
                await LearnOfRound();
                throw;
            }
        }

        async Task BookRound()
        {
            if (_round is not var (before, result, after))
                return;
            if (!result.Available)
                SetPlayAvailable(false, result.AvailableAt);
            var multiplier = result.AdBonusMultiplier + 1;
            var kind = _ads.GetReadyKind();
            UserStatusView? withBonus = null;
            if (kind != AdKind.None && multiplier > 1
                && await _menu.ShowConfirm(null, LocalizedText.Format("GET_ADBONUS_MULTIPLE_POINT", multiplier)))
                withBonus = await WatchFilm(kind, () => _client.RequestMinigameAdBonus());
            // Balances that have come since the round include its points already, and may be newer.
            await ApplyStatus(withBonus ?? (_menu.LastStatus == before ? after : null), tellGain: true);
        }

        void Leave()
        {
            _crash.SetUi(null);
            _player.Engine.Enabled = _player.DrawsScene = true;
            _player.Engine.Paused = true;
            MainThread.LetRun(GoOnReading(BannerPlacement.Slot));
        }
    }
}
