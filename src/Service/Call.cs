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

    /// <summary>Which operation it is: one of <see cref="ApiCodes"/>.</summary>
    public string Code => (string)this["id"]!;

    /// <summary>The same call as a log may show it, without the user's account and store receipt.</summary>
    public Call ForLog()
    {
        var copy = new Call(Code);
        foreach (var (key, value) in this)
            copy[key] = Private.Contains(key) ? "***" : value;
        return copy;
    }

    /// <summary>Reads a call; null when the body has nil in its place.</summary>
    /// <param name="like">
    /// A call of the expected kind, if it is known. The result then has its code and exactly its parameters: missing ones are null or 0,
    /// others are skipped.
    /// </param>
    internal static Call? Read(WireReader reader, Call? like)
    {
        if (reader.TryReadNil())
            return null;
        var call = new Call(like?.Code ?? "");
        foreach (var (key, value) in like?.Skip(1) ?? [])
            call[key] = value is int or Enum ? 0 : null;

        for (var left = reader.ReadMapHeader(); left > 0; left--)
        {
            var key = reader.ReadString();
            if (key == "id")
            {
                var code = reader.ReadString();
                call["id"] = like?.Code ?? code ?? "";
            }
            else if (key is null || like?.ContainsKey(key) == false)
                reader.Skip();
            else
                call[key] = reader.ReadParameter(like?[key]);
        }
        return call;
    }
}
