using System.Text.Json;

namespace Storvane.Host;

/// <summary>
/// What differs from one installation to the next, and secrets: read from a JSON object of texts outside the
/// repository, named by STORVANE_SETTINGS or settings.json in the data folder.
/// </summary>
public sealed class Settings(IReadOnlyDictionary<string, string> values)
{
    public string? this[string name] => values.GetValueOrDefault(name);

    public static Settings Load(Folders folders)
    {
        var path = Environment.GetEnvironmentVariable("STORVANE_SETTINGS") is { Length: > 0 } named
            ? named
            : Path.Combine(folders.Data, "settings.json");
        if (!File.Exists(path))
            return new Settings(new Dictionary<string, string>());
        try
        {
            return new Settings(JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllBytes(path)) ?? []);
        }
        catch (JsonException error)
        {
            // The text of the error names a place in the file, not its values.
            throw new HostException($"The settings file isn't an object of texts (line {error.LineNumber + 1}).");
        }
    }
}
