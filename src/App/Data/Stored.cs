namespace Storvane.App;

/// <summary>One record in a file of its own. The version before is kept as well, in case the file gets damaged.</summary>
public sealed class Stored<T>(LocalRecords records, string name) where T : class
{
    /// <summary>Null when there is none yet, or none that can be read.</summary>
    /// <param name="maxSize">A larger one isn't read either.</param>
    public T? Read(int maxSize = int.MaxValue) => records.Read<T>(name, maxSize);

    /// <summary>False when it can't be written, which is logged.</summary>
    public bool Write(T record) => records.Write(name, record);

    /// <summary>Leaves nothing of it that could come back, such as the version before.</summary>
    public void Delete() => records.Delete(name);

    /// <summary>Writes once for a burst of changes: so many seconds after the first of them, or when the program ends.</summary>
    /// <param name="onWritten">Replaces that of an earlier call.</param>
    public void WriteSoon(T record, double seconds = 1, Action? onWritten = null) =>
        records.WriteLater(name, record, seconds, onWritten);
}
