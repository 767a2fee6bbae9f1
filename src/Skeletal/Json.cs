using System.Numerics;
using System.Text.Json;

namespace Storvane.Skeletal;

/// <summary>
/// Reads fields that may be absent; null counts as absent, too. What should be a list or an object but isn't counts as empty, any other
/// field of a wrong kind as damage.
/// </summary>
internal static class Json
{
    public static JsonElement? Field(this JsonElement element, string name) =>
        element.ValueKind == JsonValueKind.Object && element.TryGetProperty(name, out var value) && value.ValueKind != JsonValueKind.Null
            ? value
            : null;

    public static float Number(this JsonElement element, string name, float otherwise = 0) => element.Field(name)?.GetSingle() ?? otherwise;

    public static int Integer(this JsonElement element, string name, int otherwise = 0) => (int)element.Number(name, otherwise);

    public static bool Flag(this JsonElement element, string name, bool otherwise = false) =>
        element.Field(name)?.GetBoolean() ?? otherwise;

    public static string? Text(this JsonElement element, string name) => element.Field(name)?.GetString();

    public static Vector2 Point(this JsonElement element, float otherwise = 0) =>
        new(element.Number("x", otherwise), element.Number("y", otherwise));

    /// <summary>The elements of a list.</summary>
    public static IEnumerable<JsonElement> Items(this JsonElement element, string name) =>
        element.Field(name) is { ValueKind: JsonValueKind.Array } list ? list.EnumerateArray() : [];

    /// <summary>The named fields of an object.</summary>
    public static IEnumerable<JsonProperty> Entries(this JsonElement element, string name) =>
        element.Field(name) is { } value ? value.Entries() : [];

    public static IEnumerable<JsonProperty> Entries(this JsonElement element) =>
        element.ValueKind == JsonValueKind.Object ? element.EnumerateObject() : [];

    public static float[] Numbers(this JsonElement element, string name)
    {
        if (element.Field(name) is not { ValueKind: JsonValueKind.Array } list)
            return [];
        var numbers = new float[list.GetArrayLength()];
        var next = 0;
        foreach (var number in list.EnumerateArray())
            numbers[next++] = number.GetSingle();
        return numbers;
    }

    /// <summary>Pairs of x and y.</summary>
    public static Vector2[] Points(this JsonElement element, string name, int flip = 1) => Points(element.Numbers(name), flip);

    public static Vector2[] Points(float[] numbers, int flip = 1)
    {
        var points = new Vector2[numbers.Length / 2];
        for (var i = 0; i < points.Length; i++)
            points[i] = new(numbers[i * 2], numbers[i * 2 + 1] * flip);
        return points;
    }

    /// <summary>Turns every error that damaged data causes in a reader into an <see cref="InvalidDataException"/>.</summary>
    public static T Guarded<T>(string what, Func<T> read)
    {
        try
        {
            return read();
        }
        catch (Exception damage) when (damage is JsonException or InvalidOperationException or FormatException or InvalidDataException
            or OverflowException or IndexOutOfRangeException or ArgumentException)
        {
            throw new InvalidDataException($"The {what} can't be read: {damage.Message}", damage);
        }
    }
}
