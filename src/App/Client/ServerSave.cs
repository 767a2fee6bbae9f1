namespace Storvane.App;

/// <summary>A place in the story as the service knows it.</summary>
public sealed record ServerSave(SaveData Place, SaveOrigin Origin)
{
    /// <summary>The number with which it was sent, and those under which the service keeps its chapter; empty when it knows none.</summary>
    public string Number { get; init; } = "";
}

/// <summary>How the service came to know a place.</summary>
public enum SaveOrigin
{
    /// <summary>It knows none: this is where the episode begins.</summary>
    None,

    /// <summary>One of the reader's machines has sent it.</summary>
    Reader,

    /// <summary>The service has led the reader to this chapter, of which no machine has sent a place yet.</summary>
    Move,
}
