namespace Storvane.App;

/// <summary>
/// Something that the reader asked for can't be done. The message is the key of a text for the reader, or else a
/// description for the log, in whose place the reader gets a general text.
/// </summary>
public sealed class ClientException(string message) : Exception(message);
