using System.Text.Json;

namespace Storvane.Host;

/// <summary>
/// Small values that outlive the program, by key: whole numbers and text. They are kept in one file that only its
/// owner can read, and written by <see cref="Save"/>. A damaged file counts as empty and is kept aside.
/// </summary>
public sealed class Preferences
{
    private readonly string _path;
    private readonly Dictionary<string, JsonElement> _values;
    private bool _changed;

    public Preferences(string path)
    {
        _path = path;
        _values = Read(path);
    }

    public bool Has(string key) => _values.ContainsKey(key);

    public int GetInt(string key, int otherwise = 0) =>
        _values.TryGetValue(key, out var value) && value.ValueKind == JsonValueKind.Number && value.TryGetInt32(out var number)
            ? number
            : otherwise;

    public string GetText(string key, string otherwise = "") =>
        _values.TryGetValue(key, out var value) && value.ValueKind == JsonValueKind.String ? value.GetString()! : otherwise;

    public void Set(string key, int value) => Set(key, JsonSerializer.SerializeToElement(value));
    public void Set(string key, string value) => Set(key, JsonSerializer.SerializeToElement(value));

    public void Remove(string key) => _changed |= _values.Remove(key);

    /// <summary>Writes what has changed. Called by whoever sets something that must not be lost, and when the program pauses.</summary>
    public void Save()
    {
        if (!_changed)
            return;
        try
        {
            SafeFile.Write(_path, JsonSerializer.SerializeToUtf8Bytes(_values), ownerOnly: true);
            _changed = false;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error("The preferences can't be saved; the next save tries again", error);
        }
    }

    private void Set(string key, JsonElement value)
    {
        _values[key] = value;
        _changed = true;
    }

    private static Dictionary<string, JsonElement> Read(string path)
    {
        if (!File.Exists(path))
            return [];
        try
        {
            var values = JsonSerializer.Deserialize<Dictionary<string, JsonElement>>(File.ReadAllBytes(path)) ?? [];
            // A text is only decoded when it is read. Read all of them here, where a damaged one can be handled.
            foreach (var value in values.Values.Where(value => value.ValueKind == JsonValueKind.String))
                value.GetString();
            return values;
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException)
        {
            // The error's message isn't logged: it may quote a piece of the account's password.
            Log.Error($"The preferences are damaged ({error.GetType().Name}); they start empty, and the old file is kept as .damaged");
            File.Move(path, path + ".damaged", overwrite: true);
            return [];
        }
    }
}
