/*
 * Pairs the outcome of each reward call with the user's new status, under separate keys of one
 * map.
 */
namespace Storvane.Service;

/// <summary>
/// Refilled is also false when its key is missing, so false alone doesn't prove a refusal.
/// </summary>
public sealed record TicketRefillReply(
    [WireKey(ApiCodes.TicketRefill)] bool Refilled, [WireKey(ApiCodes.UserStatus)] UserStatus? Status);

public sealed record VideoBonusReply(
    [WireKey(ApiCodes.VideoBonus)] bool Granted, [WireKey(ApiCodes.UserStatus)] UserStatus? Status);

public sealed record MinigameAdBonusReply(
    [WireKey(ApiCodes.MinigameAdBonus)] MinigameAdBonusResult? Result, [WireKey(ApiCodes.UserStatus)] UserStatus? Status);

/// <summary>
/// Kept as a record because the service nests the points in a map.
/// </summary>
public sealed record MinigameAdBonusResult(int Point);

public sealed record MinigameStartReply(
    [WireKey(ApiCodes.MinigameStart)] MinigameResult? Result, [WireKey(ApiCodes.UserStatus)] UserStatus? Status);

/// <summary>The outcome of one round; the prizes 1 to 5 are the winning symbols.</summary>
public sealed record MinigameResult(
    int Point, int Prize, int Ad, [WireKey("adnetwork")] string? AdNetwork, bool IsAvailable, int AvailableAt);
