namespace Storvane.Service;

/// <summary>A complete HTTP answer. The letter case of header names doesn't matter.</summary>
public sealed record HttpReply(byte[] Body, IReadOnlyDictionary<string, string> Headers);
