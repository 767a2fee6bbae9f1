namespace Storvane.Player;

/// <summary>Keeps a handful of values that are expensive to make, and forgets those unused for longest.</summary>
public sealed class BoundedCache<T>(int capacity) where T : class
{
    private readonly List<(string Key, T? Value)> entries = [];

    public int Count => entries.Count;

    public void Add(string key, T? value)
    {
        entries.RemoveAll(entry => entry.Key == key);
        entries.Insert(0, (key, value));
        if (capacity > 0 && entries.Count > capacity)
            entries.RemoveAt(capacity);
    }

    public T? Get(string key)
    {
        var index = entries.FindIndex(entry => entry.Key == key);
        if (index < 0)
            return null;

        var found = entries[index];
        entries.RemoveAt(index);
        entries.Insert(0, found);
        return found.Value;
    }

    public void Clear() => entries.Clear();
}
