namespace Storvane.Player;

/// <summary>Stands in for the player of Apple devices, which isn't connected yet. It is never picked.</summary>
public sealed class AppleVideoPlayer : VideoBackend
{
    public static bool IsAvailable => false;
}
