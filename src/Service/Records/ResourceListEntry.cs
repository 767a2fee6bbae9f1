namespace Storvane.Service;

/// <summary>Where the file with a content hash lies, and the key that its store asks for. The size is in kilobytes.</summary>
[WireArray]
public sealed record ResourceListEntry(string? Url, string? Extra, string? Hash, string? Key, int Size);

public sealed record ResourcesListReply([WireKey(ApiCodes.Resources)] IReadOnlyList<ResourceListEntry?>? Resources);
