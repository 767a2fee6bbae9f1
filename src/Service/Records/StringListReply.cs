/*
 * Takes a list of strings from one key; entries may be null.
 */
namespace Storvane.Service;

public sealed record StringListReply([WireKey(ApiCodes.StringList)] IReadOnlyList<string?>? Texts);
