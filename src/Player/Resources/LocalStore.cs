using System.Buffers.Binary;
using System.IO.Compression;
using System.IO.Hashing;
using System.Text;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Keeps the reader's own data: named records in files with a checksum, each with its previous version as a backup.
/// </summary>
/// <param name="folder">The program's data folder.</param>
public sealed class LocalStore(string folder)
{
    private const int HeaderSize = 12;
    private const string BackupSuffix = ".backup";

    private readonly string _root = Path.Combine(folder, "usrdata");

    public bool SaveString(string name, string? text) => SaveBytes(name, Encoding.UTF8.GetBytes(text ?? ""));

    /// <summary>Null when there is no such record, or none that is whole.</summary>
    public string? LoadString(string name) => LoadBytes(name) is { } content ? Encoding.UTF8.GetString(content) : null;

    /// <summary>Replaces a record. False when it can't be written; then the one before it is still there.</summary>
    public bool SaveBytes(string name, byte[] content)
    {
        if (!ContainedPath.TryJoin(_root, name, out var path))
            return false;
        try
        {
            // A damaged record never takes the place of a whole one.
            if (Read(path) is not null)
                File.Move(path, path + BackupSuffix, overwrite: true);
            SafeFile.Write(path, Encode(content), ownerOnly: true);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Can't save {name}", error);
            return false;
        }
    }

    /// <summary>Null when there is no such record, or none that is whole.</summary>
    public byte[]? LoadBytes(string name) =>
        ContainedPath.TryJoin(_root, name, out var path) ? Read(path) ?? Read(path + BackupSuffix) : null;

    /// <summary>Removes a record for good, so that not even its backup comes back.</summary>
    public void Delete(string name)
    {
        if (!ContainedPath.TryJoin(_root, name, out var path))
            return;
        try
        {
            // The backup first: without the record itself, it would count.
            if (Directory.Exists(Path.GetDirectoryName(path)))
            {
                File.Delete(path + BackupSuffix);
                File.Delete(path);
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Can't delete {name}", error);
        }
    }

    private static byte[]? Read(string path)
    {
        try
        {
            return File.Exists(path) ? Decode(File.ReadAllBytes(path)) : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            Log.Warn($"Can't read {path}", error);
            return null;
        }
    }

    // A record file: the packed length, the length and the CRC-32 of the content, then the content as raw deflate.
    private static byte[] Encode(byte[] content)
    {
        var file = new MemoryStream();
        file.Write(new byte[HeaderSize]);
        using (var packed = new DeflateStream(file, CompressionLevel.Optimal, leaveOpen: true))
            packed.Write(content);

        var bytes = file.ToArray();
        BinaryPrimitives.WriteInt32LittleEndian(bytes, bytes.Length - HeaderSize);
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(4), content.Length);
        BinaryPrimitives.WriteUInt32LittleEndian(bytes.AsSpan(8), Crc32.HashToUInt32(content));
        return bytes;
    }

    private static byte[] Decode(byte[] file)
    {
        if (file.Length < HeaderSize)
            throw new EndOfStreamException();
        var packedLength = BinaryPrimitives.ReadInt32LittleEndian(file);
        var length = BinaryPrimitives.ReadInt32LittleEndian(file.AsSpan(4));
        var checksum = BinaryPrimitives.ReadUInt32LittleEndian(file.AsSpan(8));
        if (packedLength < 0 || packedLength > file.Length - HeaderSize)
            throw new EndOfStreamException();

        using var unpacked = new DeflateStream(new MemoryStream(file, HeaderSize, packedLength), CompressionMode.Decompress);
        return Unpacking.ReadExactly(unpacked, packedLength, length, checksum);
    }
}
