using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;
using Storvane.Host;
using Storvane.Player;
using Storvane.Service;

namespace Storvane.App;

/// <summary>
/// Files by their web address, such as the pictures of banners and announcements. With a folder each is downloaded once.
/// </summary>
public sealed class CachedWebProvider(string? folder = null) : ResourceProvider
{
    private static readonly RequestRunner Runner = new(8);
    private static readonly TimeSpan UntilNextTry = TimeSpan.FromMinutes(10);

    /// <summary>The hosts that were too slow, and until when they aren't asked again.</summary>
    private readonly Dictionary<string, DateTime> _slowHosts = [];

    /// <summary>
    /// What relative paths are relative to. Full addresses must lie below it, too, unless <see cref="AllowOtherAddresses"/> is set.
    /// </summary>
    public Uri? BaseAddress
    {
        get;
        init => field = value is null || value.AbsoluteUri.EndsWith('/') ? value : new Uri(value.AbsoluteUri + '/');
    }

    public bool AllowOtherAddresses { get; init; }

    /// <summary>The longest wait for a picture, as they are only decoration. It goes on loading, and is there the next time.</summary>
    internal TimeSpan Patience { get; init; } = TimeSpan.FromSeconds(3);

    protected override bool TryGetUrlImplementation(string path, [NotNullWhen(true)] out string? url)
    {
        url = path;
        if (BaseAddress is null)
            return true;
        if (!Uri.TryCreate(BaseAddress, path, out var address) || !AllowOtherAddresses && !BaseAddress.IsBaseOf(address))
            url = null;
        else
            url = address.AbsoluteUri;
        return url is not null;
    }

    protected override async void LoadDataImplementation(string path, Action<byte[]?> onLoaded)
    {
        byte[]? content = null;
        try
        {
            if (TryGetUrlImplementation(path, out var url))
                content = await Load(url);
        }
        catch (Exception error)
        {
            // Whatever went wrong, the caller must get an answer.
            Log.Warn($"{path} can't be downloaded: {error.Message}");
        }
        onLoaded(content);
    }

    private async Task<byte[]> Load(string url)
    {
        // An address can be too long for a file name, and have characters that aren't allowed there.
        var file = folder is null ? null : Path.Combine(folder, Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(url))));
        try
        {
            if (File.Exists(file))
                return await File.ReadAllBytesAsync(file);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"{url} is in the cache but can't be read", error);
        }

        var host = new Uri(url).Authority;
        if (_slowHosts.GetValueOrDefault(host) > DateTime.UtcNow)
            throw new TimeoutException($"{host} was too slow a moment ago");
        try
        {
            return await Download(url, file).WaitAsync(Patience);
        }
        catch (TimeoutException)
        {
            _slowHosts[host] = DateTime.UtcNow + UntilNextTry;
            throw;
        }
    }

    private static async Task<byte[]> Download(string url, string? file)
    {
        using var request = new HttpRequestMessage(HttpMethod.Get, url);
        var content = (await Runner.Send(request).ConfigureAwait(false)).Body; // writes the file beside the frames
        try
        {
            if (file is not null)
                SafeFile.Write(file, content);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"{url} can't be kept and will be downloaded again", error);
        }
        return content;
    }
}
