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
            Log.Error("The preferences can't be saved; they are tried again next time", error);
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
            // Texts are only decoded when they are asked for, and may turn out to be damaged then.
            foreach (var value in values.Values.Where(value => value.ValueKind == JsonValueKind.String))
                value.GetString();
            return values;
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException)
        {
            // Where the text is torn, the error's own words may hold a piece of the account's password.
            Log.Error($"The preferences are damaged ({error.GetType().Name}); new ones begin and the old file stays beside them");
            File.Move(path, path + ".damaged", overwrite: true);
            return [];
        }
    }
}
