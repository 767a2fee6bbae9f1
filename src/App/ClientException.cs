namespace Storvane.App;

/// <summary>Something that the reader asked for can't be done. The message is for the log.</summary>
/// <param name="textKey">The key of the text that tells the reader; without one they get a general text.</param>
public sealed class ClientException(string message, string? textKey = null) : Exception(message)
{
    public string? TextKey { get; } = textKey;
}
