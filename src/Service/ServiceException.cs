namespace Storvane.Service;

/// <summary>A request that failed; the message is fit to be shown.</summary>
public sealed class ServiceException(
    ResponseStatus status, string message, IReadOnlyDictionary<string, string>? headers = null, Exception? inner = null)
    : Exception(message, inner)
{
    public ResponseStatus Status { get; } = status;

    /// <summary>What the service said beside its verdict; empty when no answer came.</summary>
    public IReadOnlyDictionary<string, string> Headers { get; } = headers ?? new Dictionary<string, string>();
}
