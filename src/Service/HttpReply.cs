namespace Storvane.Service;

/// <summary>A whole HTTP answer; header names are found in any case.</summary>
public sealed record HttpReply(byte[] Body, IReadOnlyDictionary<string, string> Headers);
