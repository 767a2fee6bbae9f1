using System.Collections;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Storvane.Player;

/// <summary>
/// Reads the JSON files of particle effects. Keys match fields in any letter case, unknown keys are skipped, and what is missing or
/// null stays empty.
/// </summary>
internal static class EffectJson
{
    private static readonly JsonSerializerOptions Options = new()
    {
        IncludeFields = true,
        PropertyNameCaseInsensitive = true,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { KeepEmptyForNull } },
    };

    /// <summary>Nothing for a text that is absent, empty or null in JSON.</summary>
    /// <exception cref="JsonException">The text isn't JSON or doesn't fit.</exception>
    public static T? Read<T>(string? text) where T : class =>
        string.IsNullOrWhiteSpace(text) ? null : JsonSerializer.Deserialize<T>(text, Options);

    private static void KeepEmptyForNull(JsonTypeInfo type)
    {
        foreach (var property in type.Properties)
        {
            if (property.Set is not { } set)
                continue;
            property.Set = (record, value) =>
            {
                if (value is null)
                    return;
                var entries = (value as IDictionary)?.Values ?? value as IList;
                if (entries?.Cast<object?>().Contains(null) == true)
                    throw new JsonException($"\"{property.Name}\" has an entry that is null.");
                set(record, value);
            };
        }
    }
}
