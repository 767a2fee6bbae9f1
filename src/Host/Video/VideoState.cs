namespace Storvane.Host;

public enum VideoState
{
    Preparing,

    /// <summary>The size is known and there is a picture.</summary>
    Ready,

    /// <summary><see cref="VideoDecoder.Error"/> says why.</summary>
    Failed,
}
