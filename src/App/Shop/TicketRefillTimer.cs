using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>Asks the service for the next ticket when it is due, and reminds a reader who isn't there by then.</summary>
/// <param name="refill">Asks the service for the ticket.</param>
/// <param name="applyStatus">Given what the service answers; in the end that comes back to <see cref="Update"/>.</param>
public sealed class TicketRefillTimer(
    FrameLoop loop, Notifications reminders, Func<Task<UserStatusView?>> refill, Action<UserStatusView?> applyStatus)
{
    private const int ReminderId = 10001;
    private const int PollFrom = 100;
    private const double PollEvery = 0.5;

    /// <summary>
    /// Between two requests for a ticket that is due: the first may have failed, or the service's clock may be behind this machine's.
    /// </summary>
    private const int SecondsToNextTry = 30;

    private CancellationTokenSource _newer = new();
    private long _lastRequest;

    internal TimeProvider Clock { get; init; } = TimeProvider.System;

    private long Now => Clock.GetUtcNow().ToUnixTimeSeconds();

    /// <summary>To be called with every new status; the latest one counts.</summary>
    public void Update(UserStatusView status)
    {
        _newer.Cancel();
        _newer = new CancellationTokenSource();
        if (status.NextTicketRefill <= 0)
            return;
        var due = status.NextTicketRefill > Now ? status.NextTicketRefill : _lastRequest + SecondsToNextTry;
        Remind(status.NextTicketRefill - Now);
        MainThread.LetRun(Refill(due, _newer.Token));
    }

    private async Task Refill(long due, CancellationToken newer)
    {
        while (true)
        {
            // Wait in many steps that get shorter towards the end, because the machine may sleep meanwhile.
            for (var left = due - Now; left > 0; left = due - Now)
                await loop.Delay(left > PollFrom ? left / 10 : PollEvery, newer);
            _lastRequest = Now;
            try
            {
                applyStatus(await refill() ?? throw new ClientException("The service doesn't tell the balances"));
                return;
            }
            catch (Exception error) when (error is not OperationCanceledException)
            {
                Log.Warn($"The ticket that is due will be requested again: {error.Message}");
                due = _lastRequest + SecondsToNextTry;
            }
        }
    }

    private void Remind(long delay)
    {
        if (delay < 1)
            return;
        reminders.Cancel(ReminderId);
        if (LocalizedText.HasWords("TICKET_REFILL_TITLE") && LocalizedText.HasWords("TICKET_REFILL_MESSAGE"))
            reminders.Schedule(
                ReminderId, new LocalizedText("TICKET_REFILL_TITLE"), new LocalizedText("TICKET_REFILL_MESSAGE"),
                TimeSpan.FromSeconds(delay));
    }
}
