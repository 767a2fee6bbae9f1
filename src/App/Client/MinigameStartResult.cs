namespace Storvane.App;

/// <summary>The outcome of a round of the minigame, decided before its reels turn.</summary>
/// <param name="Symbol">What the reels show when the round wins; null when it doesn't.</param>
/// <param name="AdBonusMultiplier">How many times the points are added again for watching a film afterwards.</param>
/// <param name="Available">Whether another round can follow at once.</param>
/// <param name="AvailableAt">Otherwise when, in Unix seconds.</param>
public sealed record MinigameStartResult(
    int Points, string? Symbol, int AdBonusMultiplier, string? AdNetwork, bool Available, int AvailableAt);
