/*
 * Answers before the call returns, and counts the loans not yet given back.
 */
namespace Storvane.Player.Tests;

/// <summary>Gives files from memory, and lends them in a buffer that is longer than they are.</summary>
internal sealed class MemoryProvider : ResourceProvider
{
    /// <summary>
    /// All loans share this buffer, so a second one overwrites the first; a file above 1048576
    /// bytes makes CopyTo throw.
    /// </summary>
    private readonly byte[] _buffer = new byte[1 << 20];

    public Dictionary<string, byte[]> Files { get; } = [];

    public int Lent { get; private set; }

    protected override void LoadDataImplementation(string path, Action<byte[]?> onLoaded) => onLoaded(Files.GetValueOrDefault(path));

    protected override void LoadDataImplementation(string path, DataLoaded onLoaded)
    {
        if (!Files.TryGetValue(path, out var file))
        {
            onLoaded(null, 0, null);
            return;
        }
        Lent++;
        file.CopyTo(_buffer, 0);
        onLoaded(_buffer, file.Length, () =>
        {
            Lent--;
            // Wiped so that a reader still using the data after giving it back sees zeros.
            Array.Clear(_buffer);
        });
    }
}
