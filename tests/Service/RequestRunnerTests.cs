/*
 * Checks how a RequestRunner handles silent servers, lost connections, cancelling, endless bodies,
 * odd addresses and proxies. Most tests send to a real listener on the loopback address, then
 * accept the connection and write the raw HTTP answer by hand through Answer, so that they decide
 * when each byte arrives. Small doubles at the end take the place of time, progress, disk and
 * network where a socket can't show the case. xUnit creates the class anew for each test, so
 * listener and clock aren't shared between tests.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Xunit;

namespace Storvane.Service.Tests;

public sealed class RequestRunnerTests : IDisposable
{
    /// <summary>
    /// Port 0 lets the system pick a free port. LocalEndpoint names the real one only after Start,
    /// which is why the constructor starts the listener before any test reads Request.
    /// </summary>
    private readonly TcpListener _server = new(IPAddress.Loopback, 0);
    private readonly Clock _clock = new();

    public RequestRunnerTests() => _server.Start();

    /// <summary>
    /// Builds a new message at each reading, because HttpClient refuses to send the same message
    /// twice.
    /// </summary>
    private HttpRequestMessage Request => new(HttpMethod.Get, $"http://{_server.LocalEndpoint}/");

    public void Dispose() => _server.Dispose();

    /// <summary>
    /// The clock moves only in RunOut, so a request that misses its timer would wait forever; the
    /// timeout, in milliseconds, turns that into a failure.
    /// </summary>
    [Fact(Timeout = 60_000)]
    public async Task RequestsWithoutAnAnswerEndAndLetOthersRun()
    {
        using var runner = new RequestRunner(1, clock: _clock);
        var silent = new[] { runner.Send(Request), runner.Send(Request) };
        using var first = await _server.AcceptTcpClientAsync();
        using var second = await _server.AcceptTcpClientAsync();
        await Answer(first, ""); // its request has come, so that no other one can use the connection
        // Promises 9 bytes but sends 4, so this request stalls in the middle of its body, while
        // the first has no answer at all. Both must end with the same message.
        await Answer(second, "HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf");

        var third = runner.Send(Request);
        // Two requests hold their connections, so the third must not have connected yet. It may do
        // so only after RunOut has ended them.
        Assert.False(_server.Pending());
        _clock.RunOut();
        foreach (var request in silent)
            Assert.Equal("No answer for 30 seconds", (await Assert.ThrowsAsync<HttpRequestException>(() => request)).Message);

        using var connection = await _server.AcceptTcpClientAsync();
        await Answer(connection, "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nhi");
        Assert.Equal("hi", Encoding.UTF8.GetString((await third).Body));
    }

    [Fact]
    public async Task ADownloadArrivesInPiecesAndTellsALostConnectionFromAFullDisk()
    {
        using var runner = new RequestRunner(4);
        using var received = new MemoryStream();
        var progress = new Steps();
        var download = runner.Download(Request, received, maxLength: 9, progress);
        using (var connection = await _server.AcceptTcpClientAsync())
        {
            await Answer(connection, "HTTP/1.1 200 OK\r\nX-Digest: d1\r\nContent-Length: 9\r\n\r\nlan");
            // Waiting for the first report keeps the two pieces apart: 3 bytes are counted before
            // the other 4 are sent, hence 3 first and 7 last. Closing the connection then leaves 2
            // of the 9 promised bytes missing.
            await progress.First;
            await Answer(connection, "tern", read: false);
        }
        await Assert.ThrowsAsync<HttpRequestException>(() => download);
        Assert.Equal(("lantern", 3, 7), (Encoding.UTF8.GetString(received.ToArray()), progress.Bytes[0], progress.Bytes[^1]));

        // The answer is complete and within maxLength, so only the stream can fail. Its
        // IOException must come through as it is, not as the HttpRequestException of a lost
        // connection.
        var intoFullDisk = runner.Download(Request, new FullDisk(), maxLength: 9);
        using (var connection = await _server.AcceptTcpClientAsync())
            await Answer(connection, "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nhi");
        Assert.Equal("full", (await Assert.ThrowsAsync<IOException>(() => intoFullDisk)).Message);
    }

    [Fact]
    public async Task GivingUpEndsRequestsThatRunAndThoseThatWait()
    {
        using var runner = new RequestRunner(1);
        using var giveUp = new CancellationTokenSource();
        // ToList sends all three at once; a lazy Select would send them only in the loop below,
        // after the cancelling. Three is one more than the first test sees connecting with the
        // same argument, so one has to wait.
        var requests = Enumerable.Range(0, 3).Select(_ => runner.Send(Request, giveUp.Token)).ToList();
        await giveUp.CancelAsync();

        foreach (var request in requests)
            await Assert.ThrowsAnyAsync<OperationCanceledException>(() => request);
    }

    [Fact]
    public async Task EndlessAnswersAndOtherAddressesThanThoseOfTheWebAreRefused()
    {
        using var runner = new RequestRunner(1, new Endless());

        await Assert.ThrowsAsync<HttpRequestException>(() => runner.Send(Request));
        await Assert.ThrowsAsync<HttpRequestException>(() => runner.Download(Request, Stream.Null, maxLength: 1 << 20));
        await Assert.ThrowsAsync<HttpRequestException>(() => runner.Send(new(HttpMethod.Get, "file:///etc/hostname")));
        // HttpClient without a base address throws InvalidOperationException for a relative
        // address; callers of the runner are to get an HttpRequestException here too.
        await Assert.ThrowsAsync<HttpRequestException>(() => runner.Send(new(HttpMethod.Get, "pictures/a.png")));
    }

    [Theory]
    [InlineData("http://storvane.invalid/", "GET http://storvane.invalid/ HTTP/1.1")]
    [InlineData(null, "GET / HTTP/1.1")]
    public async Task OnlyRequestsToOtherMachinesGoThroughTheProxy(string? address, string heard)
    {
        var systems = HttpClient.DefaultProxy;
        // DefaultProxy belongs to the whole process, so it is changed only while the runner is
        // constructed. The runner must therefore take up the proxy in its constructor.
        HttpClient.DefaultProxy = new WebProxy($"http://{_server.LocalEndpoint}");
        using var runner = new RequestRunner(1);
        HttpClient.DefaultProxy = systems;

        var request = runner.Send(address is null ? Request : new(HttpMethod.Get, address));
        using var connection = await _server.AcceptTcpClientAsync();
        using var reader = new StreamReader(connection.GetStream());
        Assert.Equal(heard, await reader.ReadLineAsync());
        // The reader above has already taken the request from the stream; another read could wait
        // for bytes that never come.
        await Answer(connection, "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n", read: false);
        await request;
    }

    /// <summary>
    /// Takes the request with a single read of up to 4096 bytes and drops it, then sends the text
    /// as it stands. Pass read as false once the request has been read, and an empty text to send
    /// nothing.
    /// </summary>
    private static async Task Answer(TcpClient connection, string text, bool read = true)
    {
        if (read)
            _ = await connection.GetStream().ReadAsync(new byte[4096]);
        await connection.GetStream().WriteAsync(Encoding.UTF8.GetBytes(text));
    }

    /// <summary>
    /// Records within the call to Report, whereas Progress&lt;T&gt; posts its reports and could
    /// deliver the last one after the download has ended.
    /// </summary>
    private sealed class Steps : IProgress<long>
    {
        /// <summary>
        /// Without this option the waiting test could go on inside Report, on the runner's own
        /// call.
        /// </summary>
        private readonly TaskCompletionSource _first = new(TaskCreationOptions.RunContinuationsAsynchronously);

        public List<long> Bytes { get; } = [];

        public Task First => _first.Task;

        public void Report(long value)
        {
            Bytes.Add(value);
            _first.TrySetResult();
        }
    }

    /// <summary>A clock that stands still until <see cref="RunOut"/> ends all its timers.</summary>
    private sealed class Clock : TimeProvider
    {
        private readonly List<Action> _timers = [];

        /// <summary>
        /// Ignores the times and keeps only the callback. Change and Dispose of the returned timer
        /// do nothing either, so even a disposed timer rings at RunOut.
        /// </summary>
        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
        {
            lock (_timers)
                _timers.Add(() => callback(state));
            return new StillTimer();
        }

        public void RunOut()
        {
            // Whoever is told may begin another timer at once, which hasn't run out yet.
            Action[] timers;
            lock (_timers)
            {
                // Ringing from a copy lets a callback add a timer without changing the list that
                // is being looped over.
                timers = [.. _timers];
                _timers.Clear();
            }
            foreach (var ring in timers)
                ring();
        }

        private sealed class StillTimer : ITimer
        {
            public bool Change(TimeSpan dueTime, TimeSpan period) => true;

            public void Dispose()
            {
            }

            public ValueTask DisposeAsync() => default;
        }
    }

    /// <summary>
    /// Fails only in this overload of WriteAsync; other ways of writing would still reach the
    /// MemoryStream.
    /// </summary>
    private sealed class FullDisk : MemoryStream
    {
        public override ValueTask WriteAsync(ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default) =>
            throw new IOException("full");
    }

    private sealed class Endless : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            Task.FromResult(new HttpResponseMessage { Content = new StreamContent(new Zeros()) });

        private sealed class Zeros : MemoryStream
        {
            /// <summary>
            /// Claims to have filled the buffer, so a reader never gets the 0 that marks the end of
            /// a stream.
            /// </summary>
            public override ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellationToken = default) =>
                new(buffer.Length);
        }
    }
}
