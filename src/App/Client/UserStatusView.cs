namespace Storvane.App;

/// <summary>
/// The reader's balances, and when (in Unix seconds) the next ticket and the next bonus for a film are due.
/// The language is named as its speakers name it.
/// </summary>
public sealed record UserStatusView(
    string? UserId, string? Language, int Point, int Ticket, int Ruby, int NextTicketRefill, int NextVideoBonus);
