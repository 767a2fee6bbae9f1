namespace Storvane.Service;

/// <summary>The user's balances and timers (Unix seconds). <c>Lang</c> is the id of a <see cref="LanguageInfo"/>.</summary>
public sealed record UserStatus(
    int Point, int Ticket, int Ruby, int Lang, int FreeTicketTimeStamp, int VideoBonusTimeStamp, string? Email, string? Identifier);

/// <summary>The answer to the many calls that only change the balances.</summary>
public sealed record UserStatusReply([WireKey(ApiCodes.UserStatus)] UserStatus? Status);

/// <summary>The answer to calls that have nothing to say.</summary>
public sealed record EmptyReply;
