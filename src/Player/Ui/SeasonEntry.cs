using Storvane.Host;

namespace Storvane.Player;

/// <summary>A season to choose from; the picture stays its owner's.</summary>
public sealed record SeasonEntry(string? Id, string? Title, Texture? Image, Action? OnSelect);
