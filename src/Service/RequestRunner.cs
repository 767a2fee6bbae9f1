namespace Storvane.Service;

/// <summary>Runs HTTP requests, so many at a time; the others wait their turn. Answers arrive on the caller's thread.</summary>
public sealed class RequestRunner(int maxActive, HttpMessageHandler? handler = null) : IDisposable
{
    private readonly HttpClient client = new(handler ?? new SocketsHttpHandler()) { Timeout = Timeout.InfiniteTimeSpan };
    private readonly SemaphoreSlim slots = new(maxActive);

    /// <exception cref="HttpRequestException">No answer came, or one with an HTTP error status.</exception>
    public async Task<HttpReply> Send(HttpRequestMessage request)
    {
        await slots.WaitAsync();
        try
        {
            using var response = await client.SendAsync(request);
            response.EnsureSuccessStatusCode();
            var headers = response.Headers.Concat(response.Content.Headers)
                .ToDictionary(header => header.Key, header => string.Join(", ", header.Value), StringComparer.OrdinalIgnoreCase);
            return new HttpReply(await response.Content.ReadAsByteArrayAsync(), headers);
        }
        finally
        {
            slots.Release();
        }
    }

    public void Dispose() => client.Dispose();
}
