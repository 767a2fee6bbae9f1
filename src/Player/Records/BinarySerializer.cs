using System.Buffers.Binary;
using System.IO.Compression;
using System.IO.Hashing;
using System.Runtime.InteropServices;

namespace Storvane.Player;

/// <summary>How the content of a stored file is packed. The numbers are part of the format.</summary>
public enum CompressionKind : byte
{
    None,
    Zlib,
    Deflate,
}

/// <summary>
/// The format of story content, saves and settings: a tree of records that names their classes and members,
/// so that files outlive changes of the records.
/// </summary>
public static class BinarySerializer
{
    private const byte Version = 2;
    private const int HeaderSize = 14;

    /// <summary>No real story is this large. Without a limit, a small file could unpack until the memory is full.</summary>
    private const int LargestBody = 32 << 20;

    private static ReadOnlySpan<byte> Magic => "TBSD"u8;

    /// <summary>Writes a storable record, or an array, list or dictionary of such. Throws for anything else.</summary>
    public static byte[] Serialize(object? value, CompressionKind compression = CompressionKind.Zlib, bool enumsAsStrings = false)
    {
        var body = ObjectWriter.Write(value, enumsAsStrings);

        var header = new byte[HeaderSize];
        Magic.CopyTo(header);
        header[4] = Version;
        header[5] = (byte)compression;
        BinaryPrimitives.WriteInt32LittleEndian(header.AsSpan(6), body.Length);
        BinaryPrimitives.WriteUInt32LittleEndian(header.AsSpan(10), Crc32.HashToUInt32(body));

        var file = new MemoryStream();
        file.Write(header);
        using (Stream packed = compression switch
        {
            CompressionKind.None => file,
            CompressionKind.Zlib => new ZLibStream(file, CompressionLevel.Optimal),
            CompressionKind.Deflate => new DeflateStream(file, CompressionLevel.Optimal),
            _ => throw new ArgumentOutOfRangeException(nameof(compression)),
        })
            packed.Write(body);
        return file.ToArray();
    }

    /// <summary>
    /// Reads a file, or gives nothing when it is broken or holds something else.
    /// Members that the record no longer has are passed over, and members that the file lacks keep what the constructor gave them.
    /// </summary>
    /// <param name="onError">Told of everything that could not be read.</param>
    /// <param name="fallback">The record to make for a stored name that no record has, if any.</param>
    /// <param name="longestText">In characters; longer texts are cut.</param>
    public static T? Deserialize<T>(
        ReadOnlyMemory<byte> file, Action<string>? onError = null, Func<string, Type?>? fallback = null, int longestText = int.MaxValue)
    {
        var value = Read(file, onError, fallback, longestText, reader => reader.ReadRoot(Root<T>.Slot));
        if (value is T result)
            return result;
        if (value is not null)
            onError?.Invoke($"Invalid cast: {value.GetType().Name} to {typeof(T).Name}");
        return default;
    }

    /// <summary>
    /// Reads a file as it is, whatever records it holds: each becomes a map of its members, with the stored class name as "$type".
    /// </summary>
    public static object? Deserialize(ReadOnlyMemory<byte> file, Action<string>? onError = null) =>
        Read(file, onError, null, int.MaxValue, reader => reader.ReadUntypedRoot());

    private static object? Read(
        ReadOnlyMemory<byte> file, Action<string>? onError, Func<string, Type?>? fallback, int longestText,
        Func<ObjectReader, object?> read)
    {
        if (file.IsEmpty || !MemoryMarshal.TryGetArray(file, out var bytes))
            return null;
        try
        {
            return read(new ObjectReader(OpenBody(bytes), onError, fallback, longestText));
        }
        catch (Exception error) when (error is InvalidDataException or IOException or FormatException)
        {
            onError?.Invoke(error.Message);
            return null;
        }
    }

    private static MemoryStream OpenBody(ArraySegment<byte> file)
    {
        if (file.Count < 8 || !file.AsSpan().StartsWith(Magic))
            throw new InvalidDataException("unsupported format");

        // The first version has nothing between the version and the body.
        if (file[4] == 1)
            return Open(file[5..]);
        if (file[4] != Version)
            throw new InvalidDataException($"unsupported version {file[4]}");
        if (file.Count < HeaderSize)
            throw new EndOfStreamException();

        // Length and checksum aren't checked, because in some existing files they are wrong.
        var body = Open(file[HeaderSize..]);
        return (CompressionKind)file[5] switch
        {
            CompressionKind.None => body,
            CompressionKind.Zlib => Unpack(new ZLibStream(body, CompressionMode.Decompress)),
            CompressionKind.Deflate => Unpack(new DeflateStream(body, CompressionMode.Decompress)),
            _ => throw new InvalidDataException($"unsupported compression {file[5]}"),
        };
    }

    private static MemoryStream Open(ArraySegment<byte> part) => new(part.Array!, part.Offset, part.Count);

    private static MemoryStream Unpack(Stream packed)
    {
        var body = new MemoryStream();
        var part = new byte[65535];
        try
        {
            for (int read; (read = packed.Read(part)) > 0;)
            {
                body.Write(part, 0, read);
                if (body.Length > LargestBody)
                    throw new InvalidDataException();
            }
        }
        catch (InvalidDataException error)
        {
            throw new InvalidDataException("unable to decompress data", error);
        }
        body.Position = 0;
        return body;
    }

    private static class Root<T>
    {
        public static readonly Slot Slot = Slot.For(typeof(T));
    }
}
