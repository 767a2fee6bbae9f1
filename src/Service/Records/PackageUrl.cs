/*
 * Wraps a package's URL; record and URL may each be null.
 */
namespace Storvane.Service;

public sealed record PackageUrlReply([WireKey(ApiCodes.PackageUrl)] PackageUrl? Package);

public sealed record PackageUrl(string? Url);
