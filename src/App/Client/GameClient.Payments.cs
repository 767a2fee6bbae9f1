using Storvane.Service;

namespace Storvane.App;

public sealed partial class GameClient
{
    /// <summary>Each language has its own, beside the file with the reader's place.</summary>
    private Stored<Payment>? _paymentFile;

    /// <summary>Whether a move to another chapter is being paid for. The service may then know a newer place than this machine.</summary>
    public bool IsMoving => OpenPayment?.place is not null;

    /// <summary>A payment that may or may not have been made, or a paid move whose place isn't saved yet.</summary>
    private Payment? OpenPayment => _paymentFile?.Read() is { what: not null } payment ? payment : null;

    /// <summary>
    /// Finds out whether a move was paid for although its answer got lost, also in an earlier run of the program. Null when there is none.
    /// </summary>
    public async Task<ChapterMove?> FindPaidMove(CancellationToken cancellation = default)
    {
        if (OpenPayment is not { } payment)
            return null;
        if (await IsPaid(payment, cancellation) && payment.place is { } place)
            return new ChapterMove(place, View(_status));
        ClosePayment();
        return null;
    }

    /// <summary>To be called when the place of a <see cref="ChapterMove"/> has been saved on this machine.</summary>
    public void CompleteMove() => ClosePayment();

    /// <summary>
    /// Requests something that costs the reader something. If the answer gets lost, the balances show whether it was paid: a second request
    /// could charge the reader twice. If the balances can't be fetched either, the next payment checks them first.
    /// </summary>
    /// <returns>Null when it was paid but the answer got lost.</returns>
    private async Task<T?> Pay<T>(
        string what, (int Rubies, int Tickets, int Points) price, SaveData? place, Func<Task<T>> request, CancellationToken cancellation)
        where T : class
    {
        if (OpenPayment is { } earlier && await IsPaid(earlier, cancellation) && earlier.what == what)
            return Finish(null);

        var payment = Payment.For(what, _status ?? throw new ClientException("Nothing can be paid before the login"), price, place);
        if (!_paymentFile!.Write(payment))
        {
            ClosePayment();
            throw new ClientException("A payment can't be written down", "NOT_ENOUGH_AVAILABLE_SPACE");
        }
        try
        {
            return Finish(await request());
        }
        catch (ServiceException failure)
        {
            if (failure.IsInDoubt && await IsPaid(payment, cancellation))
                return Finish(null);
            ClosePayment();
            throw;
        }

        // A move stays open until its place has been saved.
        T? Finish(T? reply)
        {
            if (place is null)
                ClosePayment();
            return reply;
        }
    }

    private async Task<bool> IsPaid(Payment payment, CancellationToken cancellation)
    {
        var status = (await _api.GetUserStatus(cancellation)).Status ?? throw new ClientException("The service doesn't tell the balances");
        View(status);
        return payment.IsPaid(status);
    }

    /// <summary>Also replaces a payment that is still waiting to be written because the disk was full.</summary>
    private void ClosePayment() => _paymentFile?.Write(new Payment());
}
