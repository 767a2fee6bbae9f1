using System.Buffers.Binary;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>HEIC, which can't be decoded here. Only the size is read, to tell an unsupported picture from a broken file.</summary>
internal static class HeicPicture
{
    public static bool IsHeic(ReadOnlySpan<byte> file) =>
        file.Length >= 12 && file[5..].StartsWith("typ"u8) && (file[8..].StartsWith("heic"u8) || file[8..].StartsWith("mif1"u8));

    public static Texture? Read(ReadOnlySpan<byte> file) =>
        TryGetSize(file, out _, out _) ? throw new NotSupportedException("HEIC is not supported on this platform") : null;

    public static bool TryGetSize(ReadOnlySpan<byte> file, out int width, out int height)
    {
        (width, height) = (0, 0);
        // The content of "meta" and "ispe" begins with 4 bytes of version and flags.
        var meta = Find(file, "meta"u8);
        var extent = meta.Length > 4 ? Find(Find(Find(meta[4..], "iprp"u8), "ipco"u8), "ispe"u8) : [];
        if (extent.Length < 12)
            return false;
        (width, height) = (BinaryPrimitives.ReadInt32BigEndian(extent[4..]), BinaryPrimitives.ReadInt32BigEndian(extent[8..]));
        return width > 0 && height > 0;
    }

    /// <summary>The content of the first box of a type; empty when there is none. A box begins with its size and its type.</summary>
    private static ReadOnlySpan<byte> Find(ReadOnlySpan<byte> boxes, ReadOnlySpan<byte> type)
    {
        while (boxes.Length > 8)
        {
            var size = BinaryPrimitives.ReadInt32BigEndian(boxes);
            if (size < 8 || size > boxes.Length)
                break;
            if (boxes[4..].StartsWith(type))
                return boxes[8..size];
            boxes = boxes[size..];
        }
        return [];
    }
}
