using Storvane.Host;

namespace Storvane.Player;

/// <summary>Loads a picture of any kind that stories come with, told apart by its first bytes.</summary>
public sealed class TextureLoader : TypedResourceLoader<Texture>
{
    public override void Load(string[] args, Action onComplete) => Load(args[0], texture =>
    {
        Resource = texture;
        onComplete();
    });

    public override void Unload() => Unload(Resource);

    /// <summary>
    /// Loads a texture that is the caller's, from the given provider or the current one. Calls back once, with null for no picture.
    /// </summary>
    /// <param name="premultiplied">The file's colours are multiplied by their opacity already, which no file says of itself.</param>
    public static void Load(string? name, Action<Texture?> onLoaded, ResourceProvider? provider = null, bool premultiplied = false) =>
        ResourceProvider.LoadDecoded(provider ?? ResourceProvider.Current, name, file => Decode(name!, file, premultiplied), texture =>
        {
            if (texture is null)
                onLoaded(null);
            else
                PictureUploads.Add(texture, () => onLoaded(texture));
        });

    /// <summary>The same for whoever awaits it.</summary>
    public static Task<Texture?> Load(string? name, ResourceProvider? provider)
    {
        var loaded = new TaskCompletionSource<Texture?>();
        Load(name, loaded.SetResult, provider);
        return loaded.Task;
    }

    public static void Unload(Texture? texture)
    {
        if (texture == Texture.White || texture == Texture.Black)
            Log.Error("Tried to destroy built-in texture");
        else
            texture?.Dispose();
    }

    /// <summary>The file's own numbers, also where decoding a picture for drawing would round them.</summary>
    internal static Texture? DecodeExactly(string name, ReadOnlySpan<byte> file) =>
        Texture.Decode(file, name, premultiplied: false) ?? Decode(name, file);

    private static Texture? Decode(string name, ReadOnlySpan<byte> file, bool premultiplied)
    {
        if (!premultiplied)
            return Decode(name, file);
        var texture = DecodeExactly(name, file);
        texture?.TakeAsPremultiplied();
        return texture;
    }

    internal static Texture? Decode(string name, ReadOnlySpan<byte> file)
    {
        var texture = Decode(file);
        if (texture is null)
            Log.Warn($"{name} is no picture of a known kind");
        else
            texture.Name = name;
        return texture;
    }

    private static Texture? Decode(ReadOnlySpan<byte> file) => file switch
    {
        { Length: < 16 } => null,
        [0xFF, 0xD8, 0xFF, ..] or [0x89, (byte)'P', (byte)'N', (byte)'G', ..] => Texture.Decode(file),
        [(byte)'D', (byte)'D', (byte)'S', (byte)' ', ..] => DdsPicture.Read(file),
        [(byte)'B', (byte)'M', ..] => BmpPicture.Read(file),
        [_, _, _, _, _, (byte)'t', (byte)'y', (byte)'p', ..] when file[8..].StartsWith("heic"u8) || file[8..].StartsWith("mif1"u8) =>
            throw new NotSupportedException("HEIC is not supported on this platform"),
        _ when file.StartsWith(KtxPicture.Identifier) => KtxPicture.Read(file),
        _ when TgaPicture.IsTga(file) => TgaPicture.Read(file),
        _ => Texture.Decode(file),
    };
}
