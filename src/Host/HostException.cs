namespace Storvane.Host;

/// <summary>The machine lacks something that the program can't do without; the message is for the reader.</summary>
public sealed class HostException(string message, Exception? cause = null) : Exception(message, cause);
