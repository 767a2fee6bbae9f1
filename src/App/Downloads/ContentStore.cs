using System.Security.Cryptography;
using System.Text;
using Storvane.Host;
using Storvane.Service;

namespace Storvane.App;

/// <summary>A file that has been downloaded or read from the cache.</summary>
/// <param name="IsChecked">Whether its content has the digest that the store or the drama names.</param>
internal sealed record FetchedFile(byte[] Content, bool IsChecked);

/// <summary>Downloads files from the store that has those of all dramas. A file that arrives damaged is downloaded again.</summary>
internal static class ContentStore
{
    private const int Attempts = 5;

    /// <summary>Far more than any film of a story has. Files are checked in memory, which an endless one would fill.</summary>
    private const long MaxLength = 512 << 20;

    private const string Customer = "x-amz-server-side-encryption-customer-";

    /// <summary>Runs the downloads.</summary>
    public static RequestRunner Requests { get; } = new(4);

    /// <summary>Null when the file can't be downloaded, which is logged.</summary>
    /// <param name="progress">Told how many bytes have come; begins at 0 again with each attempt.</param>
    /// <param name="findAgain">Asks where the file is now when the store refuses its address, which may have expired.</param>
    public static async Task<FetchedFile?> Fetch(
        ResourceInfo file, IProgress<long>? progress = null, Func<Task<ResourceInfo>>? findAgain = null,
        CancellationToken cancellation = default)
    {
        var failure = "";
        for (var attempt = 0; attempt < Attempts; attempt++)
        {
            try
            {
                if (await Receive(file, progress, cancellation) is { } received)
                    return received;
                failure = "its content doesn't have the store's digest";
            }
            catch (HttpRequestException refusal) when (findAgain is not null && (int?)refusal.StatusCode is >= 400 and < 500)
            {
                file = await findAgain();
                findAgain = null;
            }
            catch (Exception error) when (error is HttpRequestException or UriFormatException)
            {
                failure = error.Message;
            }
        }
        Log.Warn($"{file.Path} can't be downloaded: {failure}");
        return null;
    }

    /// <summary>Null for content that doesn't have the digest which the store names.</summary>
    private static async Task<FetchedFile?> Receive(ResourceInfo file, IProgress<long>? progress, CancellationToken cancellation)
    {
        using var request = Request(file);
        using var body = new MemoryStream();
        var headers = await Requests.Download(request, body, MaxLength, progress, cancellation).ConfigureAwait(false);
        var (content, digest) = (body.ToArray(), headers.GetValueOrDefault("x-amz-meta-customhash"));
        if (digest is null)
            return new FetchedFile(content, IsListed(file, content));
        return digest == Digest(content) ? new FetchedFile(content, IsChecked: true) : null;
    }

    /// <summary>Whether the file's hash has the length of a digest. Otherwise it is a version number.</summary>
    public static bool HasDigest(ResourceInfo file) => file.Hash.Length == 2 * MD5.HashSizeInBytes;

    /// <summary>Whether this is the content that the drama lists for the file.</summary>
    public static bool IsListed(ResourceInfo file, byte[] content) =>
        string.Equals(Digest(content), file.Hash, StringComparison.OrdinalIgnoreCase);

    private static string Digest(byte[] content) => Convert.ToHexStringLower(MD5.HashData(content));

    private static HttpRequestMessage Request(ResourceInfo file)
    {
        var request = new HttpRequestMessage(HttpMethod.Get, file.Url);
        if (string.IsNullOrEmpty(file.EncryptionKey))
            return request;
        var key = Encoding.UTF8.GetBytes(file.EncryptionKey);
        request.Headers.Add(Customer + "algorithm", "AES256");
        request.Headers.Add(Customer + "key", Convert.ToBase64String(key));
        request.Headers.Add(Customer + "key-MD5", Convert.ToBase64String(MD5.HashData(key)));
        return request;
    }
}
