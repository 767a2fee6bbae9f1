using System.Text;
using Org.BouncyCastle.Crypto.Engines;
using Org.BouncyCastle.Crypto.Modes;
using Org.BouncyCastle.Crypto.Parameters;

namespace Storvane.App;

/// <summary>
/// Enciphers cached files: Rijndael with blocks and keys of 256 bits, which the platform doesn't have, in CBC mode.
/// The last block is filled up with zeros, and they stay when the file is read.
/// </summary>
internal static class ResourceCipher
{
    private const int BlockSize = 32;

    /// <summary>The same for every file; only the keys differ.</summary>
    private static ReadOnlySpan<byte> InitVector => "M4QKD8RW-P2XNB6LE-H7VCF3YA-G9SUJ"u8;

    /// <summary>Null for a key that has no 128, 192 or 256 bits.</summary>
    public static byte[]? Encrypt(ReadOnlySpan<byte> content, string key)
    {
        var blocks = new byte[(content.Length + BlockSize - 1) / BlockSize * BlockSize];
        content.CopyTo(blocks);
        return Run(blocks, key, encrypt: true);
    }

    /// <summary>Null for such a key, or content that isn't made of whole blocks.</summary>
    public static byte[]? Decrypt(ReadOnlySpan<byte> content, string key) =>
        content.Length % BlockSize == 0 ? Run(content, key, encrypt: false) : null;

    private static byte[]? Run(ReadOnlySpan<byte> blocks, string key, bool encrypt)
    {
        var bytes = Encoding.UTF8.GetBytes(key);
        if (bytes.Length is not (16 or 24 or 32))
            return null;
        var cipher = new CbcBlockCipher(new RijndaelEngine(BlockSize * 8));
        cipher.Init(encrypt, new ParametersWithIV(new KeyParameter(bytes), InitVector));
        var result = new byte[blocks.Length];
        for (var at = 0; at < blocks.Length; at += BlockSize)
            cipher.ProcessBlock(blocks[at..], result.AsSpan(at));
        return result;
    }
}
