namespace Storvane.Player;

/// <summary>Keeps the place of Apple's own player, which nothing reaches yet: it refuses every video and is never picked.</summary>
public sealed class AppleVideoPlayer : VideoBackend
{
    public static bool IsAvailable => false;
}
