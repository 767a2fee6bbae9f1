using Storvane.Host;

namespace Storvane.App;

/// <summary>A season to choose from; the picture stays its owner's.</summary>
public sealed record SeasonEntry(string? Id, string? Title, Texture? Image, Action? OnSelect);
