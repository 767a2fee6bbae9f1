using System.Diagnostics.CodeAnalysis;
using System.Text;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Receives the first <paramref name="size"/> bytes of <paramref name="data"/>. They are valid until <paramref name="dispose"/> runs
/// or the call returns, since a provider may reuse its buffer; calling <paramref name="dispose"/> early is optional.
/// </summary>
public delegate void DataLoaded(byte[]? data, int size, Action? dispose);

/// <summary>
/// Gives the bytes or the text of a content path. Every load answers exactly once, before the call returns or later,
/// and answers null when there is nothing to give.
/// </summary>
public abstract class ResourceProvider
{
    /// <summary>Where story content comes from at present.</summary>
    public static ResourceProvider? Current { get; set; }

    public static void LoadData(string? path, Action<byte[]?> onLoaded) => LoadData(Current, path, onLoaded);

    /// <summary>Loads bytes that the caller may keep.</summary>
    public static void LoadData(ResourceProvider? provider, string? path, Action<byte[]?> onLoaded) =>
        LoadData(provider, path, (data, size, dispose) =>
        {
            if (data is not null && (data.Length != size || dispose is not null))
                data = data[..size];
            dispose?.Invoke();
            onLoaded(data);
        });

    public static void LoadData(string? path, DataLoaded onLoaded) => LoadData(Current, path, onLoaded);

    /// <summary>Loads bytes for a caller that is done with them when its callback returns.</summary>
    public static void LoadData(ResourceProvider? provider, string? path, DataLoaded onLoaded)
    {
        if (provider is null || string.IsNullOrEmpty(path))
            onLoaded(null, 0, null);
        else
            provider.LoadDataImplementation(path, onLoaded);
    }

    public static void LoadText(string? path, Action<string?> onLoaded) => LoadText(Current, path, onLoaded);

    public static void LoadText(ResourceProvider? provider, string? path, Action<string?> onLoaded) =>
        LoadData(provider, path, (data, size, dispose) =>
        {
            var text = DecodeText(data, size);
            dispose?.Invoke();
            onLoaded(text);
        });

    /// <summary>Loads a file and decodes it beside the frames. Answers null when that fails, and logs why.</summary>
    public static void LoadDecoded<T>(ResourceProvider? provider, string? path, Func<byte[], T?> decode, Action<T?> onLoaded)
        where T : class =>
        LoadData(provider, path, data => Decode(path, () => data is null ? null : decode(data), onLoaded));

    /// <summary>Decodes beside the frames. Answers null when that fails, and logs why.</summary>
    /// <param name="path">Only names the file in the log.</param>
    public static void Decode<T>(string? path, Func<T?> decode, Action<T?> onLoaded) where T : class =>
        MainThread.Beside(() =>
        {
            try
            {
                return decode();
            }
            catch (Exception error)
            {
                Log.Warn($"{path} can't be read", error);
                return null;
            }
        }, onLoaded);

    /// <summary>Lists the files whose path begins with <paramref name="subPath"/>.</summary>
    /// <param name="fullPaths">Whether the listed names include <paramref name="subPath"/>.</param>
    public static bool List(string? subPath, Action<string[]?> onReady, bool fullPaths)
    {
        if (Current is null)
        {
            onReady(null);
            return false;
        }
        if (!fullPaths || string.IsNullOrEmpty(subPath))
            return Current.ListImplementation(subPath, onReady);

        return Current.ListImplementation(subPath, names =>
            onReady(names is null ? null : Array.ConvertAll(names, name => Path.Join(subPath, name))));
    }

    /// <summary>Finds a file path or an address that a media player can open by itself, which saves loading the bytes.</summary>
    public static bool TryGetUrl(string? path, [NotNullWhen(true)] out string? url)
    {
        url = null;
        return !string.IsNullOrEmpty(path) && Current?.TryGetUrlImplementation(path, out url) == true && !string.IsNullOrEmpty(url);
    }

    /// <summary>Reads UTF-8, or the encoding that a byte-order mark names. Zeros at the end are padding and left out.</summary>
    [return: NotNullIfNotNull(nameof(data))]
    public static string? DecodeText(byte[]? data, int size)
    {
        if (data is null)
            return null;

        using var reader = new StreamReader(new MemoryStream(data, 0, Math.Clamp(size, 0, data.Length)), Encoding.UTF8);
        return reader.ReadToEnd().TrimEnd('\0');
    }

    protected abstract void LoadDataImplementation(string path, Action<byte[]?> onLoaded);

    /// <summary>To be overridden by providers that can lend their buffer instead of copying it.</summary>
    protected virtual void LoadDataImplementation(string path, DataLoaded onLoaded) =>
        LoadDataImplementation(path, data => onLoaded(data, data?.Length ?? 0, null));

    protected virtual bool ListImplementation(string? subPath, Action<string[]?> onReady)
    {
        onReady(null);
        return false;
    }

    protected virtual bool TryGetUrlImplementation(string path, [NotNullWhen(true)] out string? url)
    {
        url = null;
        return false;
    }
}
