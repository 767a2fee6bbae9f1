namespace Storvane.Samples.Story;

/// <summary>What the local service does wrong on purpose, so that one can see how the player takes it.</summary>
public sealed record ServiceFault
{
    /// <summary>Answered as "X-Status" in place of 1.</summary>
    public string? Status { get; init; }

    public int HttpStatus { get; init; } = 200;

    public bool CutsConnection { get; init; }

    public TimeSpan Delay { get; init; }

    /// <summary>Files come with the digest of some other file.</summary>
    public bool WrongDigest { get; init; }

    /// <summary>Files come without a digest.</summary>
    public bool NoDigest { get; init; }
}
