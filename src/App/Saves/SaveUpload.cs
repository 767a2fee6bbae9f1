using Storvane.Host;

namespace Storvane.App;

/// <summary>
/// Sends the reader's place to the service. Nothing else does, and it sends one at a time, so that no older place replaces a newer one.
/// </summary>
public sealed class SaveUpload(LocalSaveStore store, GameClient client)
{
    private const double FirstPause = 2, LongestPause = 60;

    private readonly SemaphoreSlim _turn = new(1);

    /// <summary>Seconds until the next upload in the background; null when none is planned.</summary>
    private double? _left;

    private double _pause = FirstPause;

    /// <summary>Off until the places here and at the service have been compared: before that the service may know a newer one.</summary>
    public bool Enabled { get; set; }

    /// <summary>When the last upload succeeded, in UTC; the smallest time before the first one.</summary>
    public DateTime LastTime { get; private set; }

    /// <summary>Sends the place in the background. If that fails, it tries again with the place that is the newest by then.</summary>
    public void SendSoon() => _left = 0;

    /// <summary>To be called every frame with its seconds.</summary>
    public void Tick(double seconds)
    {
        _left -= seconds;
        if (_left > 0 || _left is null)
            return;
        _left = null;
        MainThread.LetRun(SendInBackground());
    }

    /// <summary>
    /// Ends when the service has the place. Nothing is sent before the reader has a name, nor while a move is being paid for, because the
    /// service may then know a newer place.
    /// </summary>
    public async Task Send(CancellationToken cancellation = default)
    {
        await _turn.WaitAsync(cancellation);
        try
        {
            if (!Enabled || store.Data is not { nickName: not null } || store.IsAccepted || client.Payments.IsMoving)
                return;
            var place = TakePlace();
            await client.SaveGameProgress(place, cancellation);
            Accept(place);
        }
        finally
        {
            _turn.Release();
        }
    }

    /// <summary>Tells the service that the chapter has been read, and sends the place with it.</summary>
    public async Task<ChapterBonus> EndChapter(CancellationToken cancellation = default)
    {
        await _turn.WaitAsync(cancellation);
        try
        {
            var place = TakePlace();
            var bonus = await client.EndChapter(place, cancellation);
            Accept(place);
            return bonus;
        }
        finally
        {
            _turn.Release();
        }
    }

    /// <summary>A copy, because the reader may read on meanwhile.</summary>
    private SaveData TakePlace()
    {
        var place = store.Data!.Copy();
        store.MarkSent(place);
        return place;
    }

    private void Accept(SaveData place)
    {
        store.MarkAccepted(place);
        LastTime = DateTime.UtcNow;
    }

    private async Task SendInBackground()
    {
        try
        {
            await Send();
            _pause = FirstPause;
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            Log.Warn($"The place in the story will be sent again: {error.Message}");
            _left = _pause;
            _pause = Math.Min(2 * _pause, LongestPause);
        }
    }
}
