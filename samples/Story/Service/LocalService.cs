using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>
/// The whole service on one machine: it gives out tokens, answers every operation for one user and serves the
/// story's files. It listens on the loopback address only and forgets everything when it ends.
/// </summary>
public sealed class LocalService : IDisposable
{
    private readonly HttpListener _listener;
    private readonly ServedStory _story;

    /// <summary>By the digest of their content. Reading them all takes a while, so it waits until somebody asks for one.</summary>
    private readonly Lazy<Dictionary<string, string>> _files;
    private readonly LocalAccount _account;
    private string _token = NewToken();

    public LocalService(ServedStory story)
    {
        _story = story;
        (_listener, Address) = Listen();
        _files = new(() => Directory.EnumerateFiles(story.Folder, "*", SearchOption.AllDirectories)
            .GroupBy(path => Digest(File.ReadAllBytes(path)))
            .ToDictionary(same => same.Key, same => same.First()));
        _account = new LocalAccount(story, Resource, Digest(File.ReadAllBytes(Path.Combine(story.Folder, "manifest.xml"))));
        _ = Task.Run(Serve);
    }

    public Uri Address { get; }

    public Uri ApiAddress => new(Address, "api");

    public Uri TokenAddress => new(Address, "token");

    /// <summary>Null for a service that behaves. Tokens are given out in any case.</summary>
    public ServiceFault? Fault { get; set; }

    /// <summary>Told of every request: the path of a file, or the calls of an operation as JSON.</summary>
    public Action<string>? OnRequest { get; set; }

    public void Dispose() => _listener.Close();

    private static (HttpListener Listener, Uri Address) Listen()
    {
        // The listener can't choose a free port itself, so another program may be quicker to take the one found here.
        for (var attempt = 1; ; attempt++)
        {
            using var probe = new TcpListener(IPAddress.Loopback, 0);
            probe.Start();
            var address = $"http://127.0.0.1:{((IPEndPoint)probe.LocalEndpoint).Port}/";
            probe.Stop();

            var listener = new HttpListener { Prefixes = { address } };
            try
            {
                listener.Start();
                return (listener, new Uri(address));
            }
            catch (HttpListenerException) when (attempt < 10)
            {
                listener.Close();
            }
        }
    }

    private async Task Serve()
    {
        while (_listener.IsListening)
        {
            try
            {
                _ = Answer(await _listener.GetContextAsync());
            }
            catch (Exception stopped) when (stopped is HttpListenerException or ObjectDisposedException)
            {
                return;
            }
        }
    }

    private async Task Answer(HttpListenerContext context)
    {
        var response = context.Response;
        try
        {
            var body = await Route(context.Request, response);
            await response.OutputStream.WriteAsync(body);
            response.Close();
        }
        catch (Exception lost) when (lost is IOException or HttpListenerException)
        {
            response.Abort();
        }
        catch (Exception failure)
        {
            await Console.Error.WriteLineAsync($"Local service: {failure}");
            response.StatusCode = 500;
            response.Close();
        }
    }

    private async Task<byte[]> Route(HttpListenerRequest request, HttpListenerResponse response)
    {
        var path = request.Url!.AbsolutePath;
        if (path == "/token")
            return JsonSerializer.SerializeToUtf8Bytes(new { access_token = _token, token_type = "Bearer", expires_in = 86400 });

        if (path != "/api")
            OnRequest?.Invoke(path);
        var fault = Fault ?? new ServiceFault();
        await Task.Delay(fault.Delay);
        if (fault.CutsConnection)
        {
            // A promise of more bytes than ever come.
            response.ContentLength64 = 2;
            await response.OutputStream.WriteAsync(new byte[1]);
            throw new IOException("cut on purpose");
        }
        if (fault.HttpStatus != 200)
        {
            response.StatusCode = fault.HttpStatus;
            return [];
        }

        if (path == "/api")
            return await AnswerCalls(request, response, fault);
        if (path.StartsWith("/files/") && _files.Value.TryGetValue(path["/files/".Length..], out var file) && MayRead(request))
        {
            if (!fault.NoDigest)
                response.AddHeader("x-amz-meta-customhash", fault.WrongDigest ? Digest([]) : Path.GetFileName(path));
            return await File.ReadAllBytesAsync(file);
        }
        response.StatusCode = 404;
        return [];
    }

    private async Task<byte[]> AnswerCalls(HttpListenerRequest request, HttpListenerResponse response, ServiceFault fault)
    {
        using var body = new MemoryStream();
        await request.InputStream.CopyToAsync(body);
        var text = JsonText.Render(body.ToArray());
        OnRequest?.Invoke(text);

        var status = fault.Status ?? "1";
        if (request.Headers["Authorization"] != $"Bearer {_token}")
            status = "4";
        if (status == "4")
            _token = NewToken();

        byte[] answer = [];
        if (status is "1" or "")
        {
            using var calls = JsonDocument.Parse(text);
            lock (_account)
            {
                try
                {
                    answer = Codec.Encode(_account.Answer(calls.RootElement));
                }
                catch (InvalidOperationException)
                {
                    status = "2";
                }
            }
        }
        response.AddHeader(ApiHeaderNames.Status, status);
        if (status == "100")
        {
            response.AddHeader(ApiHeaderNames.MaintenanceTill, DateTimeOffset.UtcNow.AddHours(1).ToUnixTimeSeconds().ToString());
            response.AddHeader(ApiHeaderNames.MaintenanceLink, new Uri(Address, "maintenance").ToString());
        }
        return answer;
    }

    private bool MayRead(HttpListenerRequest request)
    {
        if (_story.FileKey == null)
            return true;
        var key = Encoding.UTF8.GetBytes(_story.FileKey);
        return request.Headers["x-amz-server-side-encryption-customer-algorithm"] == "AES256"
            && request.Headers["x-amz-server-side-encryption-customer-key"] == Convert.ToBase64String(key)
            && request.Headers["x-amz-server-side-encryption-customer-key-MD5"] == Convert.ToBase64String(MD5.HashData(key));
    }

    private ResourceListEntry? Resource(string hash) => _files.Value.TryGetValue(hash, out var file)
        ? new(new Uri(Address, $"files/{hash}").ToString(), null, hash, _story.FileKey, (int)(new FileInfo(file).Length / 1024))
        : null;

    private static string Digest(byte[] content) => Convert.ToHexStringLower(MD5.HashData(content));

    private static string NewToken() => RandomNumberGenerator.GetHexString(32);
}
