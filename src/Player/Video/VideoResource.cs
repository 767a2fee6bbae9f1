namespace Storvane.Player;

/// <summary>A video to play: a file that holds it, or else its bytes.</summary>
public sealed record VideoResource(string? FilePath, byte[]? Data);
