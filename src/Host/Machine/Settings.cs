using System.Text;
using System.Text.Json;

namespace Storvane.Host;

/// <summary>
/// What differs between installations, and secrets: a JSON object of texts that is kept outside the repository, in the file that
/// STORVANE_SETTINGS names or in settings.json in the data folder.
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
            // It's UTF-8, unless a byte order mark says otherwise: some of Windows' own tools write one.
            var text = File.ReadAllText(path, new UTF8Encoding(false, throwOnInvalidBytes: true));
            return new Settings(JsonSerializer.Deserialize<Dictionary<string, string>>(text) ?? []);
        }
        catch (DecoderFallbackException)
        {
            throw new HostException("The settings file isn't written in UTF-8.");
        }
        catch (JsonException error)
        {
            // The error itself isn't passed on: its message may quote a secret.
            throw new HostException($"The settings file isn't an object of texts (line {error.LineNumber + 1}).");
        }
    }
}
