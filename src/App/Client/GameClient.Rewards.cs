using Storvane.Service;

namespace Storvane.App;

public sealed partial class GameClient
{
    /// <summary>Asks for the ticket that is due. Refilled is false when the service thinks that it isn't yet.</summary>
    public async Task<(bool Refilled, UserStatusView? Status)> RequestTicketRefill(CancellationToken cancellation = default)
    {
        var reply = await _api.RequestTicketRefill(cancellation);
        return (reply.Refilled, await ReadBalances(reply.Status, cancellation));
    }

    /// <summary>Asks for the bonus for a film that has been watched.</summary>
    public Task<UserStatusView?> RequestVideoBonus(CancellationToken cancellation = default) =>
        Earn(async () => (await _api.RequestVideoBonus(cancellation)).Status, cancellation);

    /// <summary>Asks for the points that a film after the minigame adds.</summary>
    public Task<UserStatusView?> RequestMinigameAdBonus(CancellationToken cancellation = default) =>
        Earn(async () => (await _api.RequestMinigameAdBonus(cancellation)).Status, cancellation);

    /// <summary>Begins a round of the minigame. The service decides its outcome and changes the balances at once.</summary>
    public async Task<(MinigameStartResult Result, UserStatusView? Status)> RequestMinigameStart(CancellationToken cancellation = default)
    {
        var reply = await _api.RequestMinigameStart(cancellation);
        var result = reply.Result ?? throw new ClientException("The minigame has no result");
        return (
            new MinigameStartResult(
                Math.Max(0, result.Point), Symbol(result.Prize), result.Ad, result.AdNetwork, result.IsAvailable, result.AvailableAt),
            await ReadBalances(reply.Status, cancellation));
    }

    private async Task<UserStatusView?> Earn(Func<Task<UserStatus?>> request, CancellationToken cancellation) =>
        await ReadBalances(await Payments.Earn(request, cancellation), cancellation);

    private static string? Symbol(int prize)
    {
        string[] symbols = prize switch
        {
            1 => ["cherry", "heart"],
            2 => ["lemon", "rabbit"],
            3 => ["Quillon"],
            4 => ["kun", "chan"],
            5 => ["seven"],
            _ => [],
        };
        return symbols is [] ? null : Random.Shared.GetItems(symbols, 1)[0];
    }
}
