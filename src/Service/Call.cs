using System.Globalization;

namespace Storvane.Service;

/// <summary>One operation asked of the service: its code and its parameters, in the order in which they travel.</summary>
public sealed class Call : OrderedDictionary<string, object?>
{
    private static readonly string[] Private = ["account_id", "receipt"];

    /// <summary>The service reads numbers as decimal text; the few calls that send true integers set them by key.</summary>
    public Call(string code, params ReadOnlySpan<(string Key, object? Value)> parameters)
    {
        Add("id", code);
        foreach (var (key, value) in parameters)
            Add(key, value is IFormattable number ? number.ToString(null, CultureInfo.InvariantCulture) : value);
    }

    /// <summary>The same call as a log may show it, without the user's account and store receipt.</summary>
    public Call ForLog()
    {
        var copy = new Call((string)this["id"]!);
        foreach (var (key, value) in this)
            copy[key] = Private.Contains(key) ? "***" : value;
        return copy;
    }
}
