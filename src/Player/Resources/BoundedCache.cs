namespace Storvane.Player;

/// <summary>Keeps a handful of values that are expensive to make, and forgets those unused for longest.</summary>
public sealed class BoundedCache<T>(int capacity) where T : class
{
    private readonly List<(string Key, T? Value)> _entries = [];

    public int Count => _entries.Count;

    /// <summary>Nothing is kept without a key.</summary>
    public void Add(string? key, T? value)
    {
        if (key is null)
            return;
        _entries.RemoveAll(entry => entry.Key == key);
        _entries.Insert(0, (key, value));
        if (capacity > 0 && _entries.Count > capacity)
            _entries.RemoveAt(capacity);
    }

    public T? Get(string? key)
    {
        var index = _entries.FindIndex(entry => entry.Key == key);
        if (index < 0)
            return null;

        var found = _entries[index];
        _entries.RemoveAt(index);
        _entries.Insert(0, found);
        return found.Value;
    }

    public void Clear() => _entries.Clear();
}
