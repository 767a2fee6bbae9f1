namespace Storvane.Service;

/// <summary>A request that failed. The message is for the log.</summary>
public sealed class ServiceException(
    ResponseStatus status, string message, IReadOnlyDictionary<string, string>? headers = null, Exception? inner = null)
    : Exception(message, inner)
{
    public ResponseStatus Status { get; } = status;

    /// <summary>True when the service may have carried out the request, because only its answer got lost or can't be read.</summary>
    public bool IsInDoubt => Status == ResponseStatus.InvalidResponse || InnerException is HttpRequestException
    {
        HttpRequestError: not (
            HttpRequestError.NameResolutionError or HttpRequestError.ConnectionError or HttpRequestError.SecureConnectionError)
    };

    /// <summary>True after <see cref="RequestRunner.GiveUp"/>: a slow service may still be about to carry out the request.</summary>
    public bool IsGivenUp => InnerException is HttpRequestException { InnerException: OperationCanceledException };

    /// <summary>The headers of the answer; empty when none came.</summary>
    public IReadOnlyDictionary<string, string> Headers { get; } = headers ?? new Dictionary<string, string>();
}
