using Storvane.Service;

namespace Storvane.App;

/// <summary>
/// What the reader is about to pay for. It is in a file before it is asked for: should the answer get lost, or the program end before it
/// comes, then the balances tell whether it was paid.
/// </summary>
public sealed class Payment
{
    /// <summary>The soonest that a free ticket follows a payment, in seconds, while the balance before it was too high for any.</summary>
    private const int SoonestFreeTicket = 60;

    /// <summary>The same for the same wish; null when there is none.</summary>
    public string? what;

    /// <summary>Where it leads to in the story; null when it leads nowhere.</summary>
    public SaveData? place;

    /// <summary>What is left of each balance at most once it is paid.</summary>
    public int rubies, tickets, points;

    /// <summary>In Unix seconds: from then on a free ticket may have come and hide the price of one.</summary>
    public int nextFreeTicket;

    /// <param name="before">The balances that it is paid from.</param>
    /// <param name="price">0 in what costs nothing.</param>
    internal static Payment For(string what, UserStatus before, (int Rubies, int Tickets, int Points) price, SaveData? place) => new()
    {
        what = what,
        place = place,
        rubies = Left(before.Ruby, price.Rubies),
        tickets = Left(before.Ticket, price.Tickets),
        points = Left(before.Point, price.Points),
        nextFreeTicket = before.FreeTicketTimeStamp > 0 ? before.FreeTicketTimeStamp : UnixNow + SoonestFreeTicket,
    };

    /// <summary>In doubt it counts as paid: nobody shall lose a ticket.</summary>
    internal bool IsPaid(UserStatus now) =>
        now.Ruby <= rubies && now.Point <= points && (now.Ticket <= tickets || UnixNow >= nextFreeTicket);

    private static int UnixNow => (int)DateTimeOffset.UtcNow.ToUnixTimeSeconds();

    private static int Left(int balance, int price) => price > 0 ? balance - price : int.MaxValue;
}
