using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Called with the size of each decoded picture, on the thread that decoded it. It may lower the size to have the picture scaled down.
/// </summary>
public delegate void SizeLimitCallback(string name, ref int width, ref int height);

/// <summary>Loads a picture of any kind that stories come with, told apart by its first bytes.</summary>
public sealed class TextureLoader : TypedResourceLoader<Texture>
{
    private static readonly TimeSpan LongestWait = TimeSpan.FromSeconds(3);

    /// <summary>Limits the size of pictures for machines with little memory. None by default.</summary>
    public static SizeLimitCallback? SizeLimit { get; set; }

    public override void Load(string[] args, Action onComplete) => Load(args[0], texture =>
    {
        Resource = texture;
        onComplete();
    });

    public override void Unload() => Unload(Resource);

    /// <summary>
    /// Loads a texture that is the caller's, from the given provider or the current one. Calls back once, with null for no picture.
    /// </summary>
    /// <param name="premultiplied">Whether the file's colours are multiplied by their opacity already. Picture files don't tell.</param>
    public static void Load(string? name, Action<Texture?> onLoaded, ResourceProvider? provider = null, bool premultiplied = false) =>
        ResourceProvider.LoadDecoded(provider ?? ResourceProvider.Current, name, file => Decode(name!, file, premultiplied), texture =>
        {
            if (texture is null)
                onLoaded(null);
            else
                PictureUploads.Add(texture, () => onLoaded(texture));
        });

    /// <summary>The same as a task.</summary>
    public static Task<Texture?> Load(string? name, ResourceProvider? provider)
    {
        var loaded = new TaskCompletionSource<Texture?>();
        Load(name, loaded.SetResult, provider);
        return loaded.Task;
    }

    /// <summary>
    /// For decoration, which isn't worth a long wait: null when it doesn't come soon. It goes on loading, and a provider that keeps files
    /// has it the next time.
    /// </summary>
    public static async Task<Texture?> LoadSoon(string? name, ResourceProvider? provider)
    {
        var loading = Load(name, provider);
        if (await Task.WhenAny(loading, Task.Delay(LongestWait)) == loading)
            return await loading;
        FreeLate();
        return null;

        async void FreeLate() => (await loading)?.Dispose();
    }

    /// <summary>Whether the file is a picture, and a whole one.</summary>
    public static bool IsPicture(ReadOnlySpan<byte> file)
    {
        using var picture = Decode(file);
        return picture is not null;
    }

    public static void Unload(Texture? texture)
    {
        if (texture == Texture.White || texture == Texture.Black)
            Log.Error("Tried to destroy built-in texture");
        else
            texture?.Dispose();
    }

    /// <summary>Keeps the pixel values as they are in the file. Decoding for drawing would round those of transparent pixels.</summary>
    internal static Texture? DecodeExactly(string name, ReadOnlySpan<byte> file) =>
        Texture.Decode(file, name, premultiplied: false) ?? Decode(name, file);

    private static Texture? Decode(string name, ReadOnlySpan<byte> file, bool premultiplied)
    {
        if (!premultiplied)
            return Decode(name, file);
        if (DecodeExactly(name, file) is not { } texture)
            return null;
        texture.TakeAsPremultiplied();
        return Limit(name, texture);
    }

    internal static Texture? Decode(string name, ReadOnlySpan<byte> file)
    {
        if (Decode(file) is not { } texture)
        {
            Log.Warn($"{name} isn't a picture of a known format");
            return null;
        }
        texture = Limit(name, texture);
        texture.Name = name;
        return texture;
    }

    private static Texture Limit(string name, Texture texture)
    {
        var (width, height) = (texture.Width, texture.Height);
        SizeLimit?.Invoke(name, ref width, ref height);
        if (width >= texture.Width && height >= texture.Height)
            return texture;

        using var whole = texture;
        return whole.Resize(Math.Max(width, 1), Math.Max(height, 1));
    }

    private static Texture? Decode(ReadOnlySpan<byte> file) => file switch
    {
        { Length: < 16 } => null,
        [0xFF, 0xD8, 0xFF, ..] or [0x89, (byte)'P', (byte)'N', (byte)'G', ..] => Texture.Decode(file),
        [(byte)'D', (byte)'D', (byte)'S', (byte)' ', ..] => DdsPicture.Read(file, skipMipLevels: -1),
        [(byte)'B', (byte)'M', ..] => BmpPicture.Read(file),
        _ when HeicPicture.IsHeic(file) => HeicPicture.Read(file),
        _ when file.StartsWith(KtxPicture.Identifier) => KtxPicture.Read(file),
        _ when TgaPicture.IsTga(file) => TgaPicture.Read(file),
        _ => Texture.Decode(file),
    };
}
