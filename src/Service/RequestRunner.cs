using System.IO.Compression;
using System.Net;

namespace Storvane.Service;

/// <summary>
/// Runs HTTP requests, a few at a time; the others wait their turn. Give each kind of traffic a runner of its own,
/// so that a long download never holds up the service's answers.
/// </summary>
/// <param name="limit">How many requests may already be running when another one starts; 0 for any number.</param>
/// <param name="clock">Measures how long nothing arrives.</param>
public sealed class RequestRunner(int limit, HttpMessageHandler? handler = null, TimeProvider? clock = null) : IDisposable
{
    private const int MaxReply = 128 << 20;

    /// <summary>Packed content may unfold to this, or to so many times its size.</summary>
    private const int LargeContent = 32 << 20, MostPerByteOfLarge = 50;

    /// <summary>When nothing has arrived for so long, the request fails.</summary>
    public static readonly TimeSpan LongestSilence = TimeSpan.FromSeconds(30);

    /// <summary>Shorter than services wait, whose end of a connection could otherwise meet the next request on it.</summary>
    private static readonly TimeSpan LongestRest = TimeSpan.FromSeconds(10);

    private readonly HttpClient _client = new(handler ?? new SocketsHttpHandler
    {
        Proxy = new OutsideProxy(HttpClient.DefaultProxy),
        PooledConnectionIdleTimeout = LongestRest
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    private readonly SemaphoreSlim _slots = new(limit > 0 ? limit + 1 : int.MaxValue);
    private readonly TimeProvider _clock = clock ?? TimeProvider.System;
    private CancellationTokenSource _patience = new();
    private int _waiting, _arrived;

    /// <summary>Returns a whole answer, which may have up to 128 MB.</summary>
    /// <exception cref="HttpRequestException">No answer came, only a part of one, or one with an HTTP error status.</exception>
    public async Task<HttpReply> Send(HttpRequestMessage request, CancellationToken cancellation = default)
    {
        using var body = new MemoryStream();
        var headers = await Receive(request, body, MaxReply, null, cancellation).ConfigureAwait(false);
        return new HttpReply(body.ToArray(), headers);
    }

    /// <summary>Writes an answer as it arrives, and returns its headers. The letter case of their names doesn't matter.</summary>
    /// <param name="maxLength">In bytes. A longer answer fails, so that it can't fill the memory or the disk.</param>
    /// <param name="progress">Told how many bytes have been written so far.</param>
    /// <exception cref="HttpRequestException">
    /// As for <see cref="Send"/>. Whatever the destination throws, such as an <see cref="IOException"/> of a full disk, passes unchanged.
    /// </exception>
    public Task<IReadOnlyDictionary<string, string>> Download(
        HttpRequestMessage request, Stream destination, long maxLength, IProgress<long>? progress = null,
        CancellationToken cancellation = default) =>
        Receive(request, destination, maxLength, progress, cancellation);

    /// <summary>Whether a request is running.</summary>
    public bool IsWaiting => Volatile.Read(ref _waiting) > 0;

    /// <summary>A number that changes whenever something arrives.</summary>
    public int Arrived => Volatile.Read(ref _arrived);

    /// <summary>Ends the running requests, which fail as if the connection had been lost.</summary>
    public void GiveUp() => Interlocked.Exchange(ref _patience, new CancellationTokenSource()).Cancel();

    public void Dispose() => _client.Dispose();

    // Nothing here needs the caller's thread; going back to it for every piece would tie a download to the frame rate.
    private async Task<IReadOnlyDictionary<string, string>> Receive(
        HttpRequestMessage request, Stream destination, long maxLength, IProgress<long>? progress, CancellationToken cancellation)
    {
        if (request.RequestUri is not { IsAbsoluteUri: true, Scheme: "http" or "https" })
            throw new HttpRequestException($"Not a web address: {request.RequestUri}");

        await _slots.WaitAsync(cancellation).ConfigureAwait(false);
        Interlocked.Increment(ref _waiting);
        using var silence = new CancellationTokenSource(LongestSilence, _clock);
        var patience = _patience.Token;
        using var end = CancellationTokenSource.CreateLinkedTokenSource(silence.Token, patience, cancellation);
        try
        {
            using var response = await _client
                .SendAsync(request, HttpCompletionOption.ResponseHeadersRead, end.Token).ConfigureAwait(false);
            response.EnsureSuccessStatusCode();
            await using var arriving = await response.Content.ReadAsStreamAsync(end.Token).ConfigureAwait(false);
            // File stores may pack what nobody has asked them to.
            var about = response.Content.Headers;
            var isPacked = about.ContentEncoding.Contains("gzip");
            await using var body = isPacked ? new GZipStream(arriving, CompressionMode.Decompress) : arriving;
            if (isPacked)
                maxLength = Math.Min(maxLength, Math.Max(LargeContent, MostPerByteOfLarge * (about.ContentLength ?? 0)));

            var buffer = new byte[1 << 16];
            var written = 0L;
            while (await Read(body, buffer, end.Token).ConfigureAwait(false) is > 0 and var length)
            {
                silence.CancelAfter(LongestSilence);
                Interlocked.Increment(ref _arrived);
                written += length;
                if (written > maxLength)
                    throw new HttpRequestException($"The answer is longer than {maxLength} bytes");
                await destination.WriteAsync(buffer.AsMemory(0, length), cancellation).ConfigureAwait(false);
                progress?.Report(written);
            }
            Interlocked.Increment(ref _arrived);
            return response.Headers.Concat(response.Content.Headers)
                .ToDictionary(header => header.Key, header => string.Join(", ", header.Value), StringComparer.OrdinalIgnoreCase);
        }
        catch (OperationCanceledException impatience) when (patience.IsCancellationRequested && !cancellation.IsCancellationRequested)
        {
            throw new HttpRequestException("The request was given up", impatience);
        }
        catch (OperationCanceledException) when (silence.IsCancellationRequested && !cancellation.IsCancellationRequested)
        {
            throw new HttpRequestException($"No answer for {LongestSilence.TotalSeconds} seconds");
        }
        finally
        {
            Interlocked.Decrement(ref _waiting);
            _slots.Release();
        }
    }

    private static async ValueTask<int> Read(Stream body, Memory<byte> buffer, CancellationToken cancellation)
    {
        try
        {
            return await body.ReadAsync(buffer, cancellation).ConfigureAwait(false);
        }
        catch (Exception lost) when (lost is IOException or InvalidDataException)
        {
            throw new HttpRequestException(lost.Message, lost);
        }
    }

    /// <summary>The system's proxy for every address but those of this machine.</summary>
    private sealed class OutsideProxy(IWebProxy proxy) : IWebProxy
    {
        public ICredentials? Credentials
        {
            get => proxy.Credentials;
            set => proxy.Credentials = value;
        }

        public Uri? GetProxy(Uri destination) => destination.IsLoopback ? null : proxy.GetProxy(destination);

        public bool IsBypassed(Uri host) => host.IsLoopback || proxy.IsBypassed(host);
    }
}
