namespace Storvane.Service;

/// <summary>Runs HTTP requests, so many at a time; the others wait their turn. Answers arrive on the caller's thread.</summary>
public sealed class RequestRunner(int maxActive, HttpMessageHandler? handler = null) : IDisposable
{
    private readonly HttpClient _client = new(handler ?? new SocketsHttpHandler()) { Timeout = Timeout.InfiniteTimeSpan };
    private readonly SemaphoreSlim _slots = new(maxActive);

    /// <exception cref="HttpRequestException">No answer came, or one with an HTTP error status.</exception>
    public async Task<HttpReply> Send(HttpRequestMessage request)
    {
        await _slots.WaitAsync();
        try
        {
            using var response = await _client.SendAsync(request);
            response.EnsureSuccessStatusCode();
            var headers = response.Headers.Concat(response.Content.Headers)
                .ToDictionary(header => header.Key, header => string.Join(", ", header.Value), StringComparer.OrdinalIgnoreCase);
            return new HttpReply(await response.Content.ReadAsByteArrayAsync(), headers);
        }
        finally
        {
            _slots.Release();
        }
    }

    public void Dispose() => _client.Dispose();
}
