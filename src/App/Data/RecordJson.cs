using System.Text.Json;

namespace Storvane.App;

/// <summary>Records as the service takes and gives them in JSON: an object with the record's fields by their names.</summary>
public static class RecordJson
{
    private static readonly JsonSerializerOptions Format = new() { IncludeFields = true };

    /// <summary>Writes all members of the record, also those that the declared type of the variable doesn't have.</summary>
    public static string Write(object record) => JsonSerializer.Serialize(record, record.GetType(), Format);

    /// <summary>Null for a text that holds no such record.</summary>
    public static T? Read<T>(string? text) where T : class
    {
        if (string.IsNullOrEmpty(text))
            return null;
        try
        {
            return JsonSerializer.Deserialize<T>(text, Format);
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
