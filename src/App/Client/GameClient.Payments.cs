using Storvane.Service;

namespace Storvane.App;

public sealed partial class GameClient
{
    /// <summary>Each language has one, beside its place in the story.</summary>
    private Stored<Payment>? _paymentFile;

    /// <summary>A move is being paid for, so that the service may know a newer place than this machine.</summary>
    public bool IsMoving => OpenPayment?.place is not null;

    /// <summary>What nobody knows yet whether it was paid, or what was paid and hasn't been taken.</summary>
    private Payment? OpenPayment => _paymentFile?.Read() is { what: not null } payment ? payment : null;

    /// <summary>The move that was paid for without an answer, also in an earlier run; null when there is none.</summary>
    public async Task<ChapterMove?> FindPaidMove(CancellationToken cancellation = default)
    {
        if (OpenPayment is not { } payment)
            return null;
        if (await IsPaid(payment, cancellation) && payment.place is { } place)
            return new ChapterMove(place, View(_status));
        ClosePayment();
        return null;
    }

    /// <summary>To be called when the place of a <see cref="ChapterMove"/> is in its file.</summary>
    public void CompleteMove() => ClosePayment();

    /// <summary>
    /// Asks for something that costs. Should the answer get lost, the balances tell whether it was done; asked for again, it would be
    /// paid twice. When they can't be had either, the next payment finds out first.
    /// </summary>
    /// <returns>Null when it was done and only the balances are known.</returns>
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

        // A move is only over when its place has been taken.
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
