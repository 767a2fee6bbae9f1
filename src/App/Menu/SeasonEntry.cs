using Storvane.Host;

namespace Storvane.App;

/// <summary>A season to choose from. The menu never disposes of the picture.</summary>
public sealed record SeasonEntry(string? Id, string? Title, Texture? Image, Action? OnSelect);
