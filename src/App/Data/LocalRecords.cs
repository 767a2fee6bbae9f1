using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>Reads and writes the application's own records in the program's data folder, at once or a little later.</summary>
public sealed class LocalRecords(LocalStore store)
{
    /// <summary>Seconds until a write that failed is tried again, as when the disk was full for a while.</summary>
    private const double UntilNextTry = 30;

    private readonly Dictionary<string, WaitingWrite> _waiting = [];

    /// <summary>Null when there is no such file, or none that can be read; the latter is logged.</summary>
    public T? Read<T>(string name, int maxSize = int.MaxValue) where T : class
    {
        Finish(name);
        if (store.LoadBytes(name) is not { } file || file.Length > maxSize)
            return null;
        // Another version of the program may have stored the record under another type name.
        Func<string, Type?>? renamed = typeof(T).IsGenericType ? null : _ => typeof(T);
        return BinarySerializer.Deserialize<T>(file, error => Log.Warn($"Unable to load {name}: {error}"), renamed);
    }

    /// <summary>
    /// Writes at once, which also settles a later write of the same file. False when it fails; that is logged, and tried again later.
    /// </summary>
    public bool Write(string name, object record)
    {
        _waiting.Remove(name, out var waiting);
        var isWritten = store.SaveBytes(name, BinarySerializer.Serialize(record, CompressionKind.Deflate));
        if (isWritten)
            waiting?.OnWritten?.Invoke();
        else
            WriteLater(name, record, UntilNextTry, waiting?.OnWritten);
        return isWritten;
    }

    /// <summary>Removes the file with its backup, and forgets a later write of it.</summary>
    public void Delete(string name)
    {
        _waiting.Remove(name);
        store.Delete(name);
    }

    /// <summary>Writes the record after some seconds, with all changes until then. Calling it again doesn't delay the write.</summary>
    /// <param name="onWritten">Replaces that of an earlier call for the same file.</param>
    public void WriteLater(string name, object record, double seconds, Action? onWritten)
    {
        var left = _waiting.TryGetValue(name, out var earlier) ? Math.Min(earlier.Left, seconds) : seconds;
        _waiting[name] = new WaitingWrite(record, onWritten) { Left = left };
    }

    /// <summary>To be called every frame with its seconds.</summary>
    public void Tick(double seconds)
    {
        foreach (var (name, write) in _waiting.ToArray())
        {
            write.Left -= seconds;
            if (write.Left <= 0)
                Finish(name);
        }
    }

    /// <summary>Writes at once what still waits: the program may end any moment.</summary>
    public void Flush()
    {
        foreach (var name in _waiting.Keys.ToArray())
            Finish(name);
    }

    private void Finish(string name)
    {
        if (_waiting.TryGetValue(name, out var write))
            Write(name, write.Record);
    }

    private sealed record WaitingWrite(object Record, Action? OnWritten)
    {
        public double Left { get; set; }
    }
}
