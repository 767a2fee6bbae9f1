namespace Storvane.Service;

/// <summary>A request that failed; the message is fit to be shown.</summary>
public sealed class ServiceException(
    ResponseStatus status, string message, IReadOnlyDictionary<string, string>? headers = null, Exception? inner = null)
    : Exception(message, inner)
{
    public ResponseStatus Status { get; } = status;

    /// <summary>The service may have done what it was asked for all that: only its answer got lost, or can't be read.</summary>
    public bool IsInDoubt => Status == ResponseStatus.InvalidResponse || InnerException is HttpRequestException
    {
        HttpRequestError: not (HttpRequestError.NameResolutionError or HttpRequestError.ConnectionError or HttpRequestError.SecureConnectionError)
    };

    /// <summary>What the service said beside its verdict; empty when no answer came.</summary>
    public IReadOnlyDictionary<string, string> Headers { get; } = headers ?? new Dictionary<string, string>();
}
