/*
 * Turns a MessagePack value into JSON text in one forward pass. Render creates the reader and the
 * builder, and Append writes one value, calling itself for whatever an array or map holds. Every
 * step shares that reader and builder, so each call must consume exactly one value, or all that
 * follows would be misread.
 */
using System.Globalization;
using System.Text;
using MessagePack;

namespace Storvane.Service;

/// <summary>
/// Shows MessagePack as compact JSON, for reports and logs. The service reads the reports, so the form is
/// fixed: seven escapes only, every other character as it is.
/// </summary>
public static class JsonText
{
    /// <exception cref="InvalidDataException">The body can't be read, or is nested too deeply.</exception>
    public static string Render(byte[] body)
    {
        // An empty body holds no value at all, so it is answered before a reader could look for
        // one.
        if (body.Length == 0)
            return "";
        var json = new StringBuilder();
        Append(json, new WireReader(body), WireReader.MaxDepth);
        return json.ToString();
    }

    private static void Append(StringBuilder json, WireReader reader, int depth)
    {
        // The budget shrinks by one per array or map, so a value inside MaxDepth of them fails
        // here instead of exhausting the stack.
        if (depth == 0)
            throw new InvalidDataException("values are nested too deeply");

        switch (reader.NextType)
        {
            case MessagePackType.Integer:
                // Int128 holds both the negative range of long and the upper half of ulong, so one
                // call serves all integers.
                json.Append(CultureInfo.InvariantCulture, $"{reader.ReadInteger<Int128>()}");
                break;
            case MessagePackType.Boolean:
                json.Append(reader.ReadBoolean() ? "true" : "false");
                break;
            // Must stand before the general Float case. Seven digits show a float 0.1 as 0.1,
            // where widening it to double would give 0.100000001490116.
            case MessagePackType.Float when reader.NextCode == MessagePackCode.Float32:
                json.Append(CultureInfo.InvariantCulture, $"{reader.ReadSingle():G7}");
                break;
            case MessagePackType.Float:
                json.Append(CultureInfo.InvariantCulture, $"{reader.ReadDouble():G15}");
                break;
            case MessagePackType.String:
                AppendText(json, reader.ReadString()!);
                break;
            case MessagePackType.Binary:
                AppendBytes(json, reader.ReadBytes());
                break;
            case MessagePackType.Array:
                json.Append('[');
                for (var (i, count) = (0, reader.ReadArrayHeader()); i < count; i++)
                {
                    AppendComma(json, i);
                    Append(json, reader, depth - 1);
                }
                json.Append(']');
                break;
            case MessagePackType.Map:
                json.Append('{');
                for (var (i, count) = (0, reader.ReadMapHeader()); i < count; i++)
                {
                    AppendComma(json, i);
                    // JSON keys must be quoted. Strings and binary bring their own quotes, while
                    // an integer key 7 needs these to become "7".
                    var quote = reader.NextType is MessagePackType.String or MessagePackType.Binary ? "" : "\"";
                    json.Append(quote);
                    Append(json, reader, depth - 1);
                    json.Append(quote).Append(':');
                    Append(json, reader, depth - 1);
                }
                json.Append('}');
                break;
            case MessagePackType.Extension:
                AppendExtension(json, reader);
                break;
            default:
                // Nil ends up here. Its code must still be consumed, or the enclosing loop would
                // meet it again as the next value.
                reader.ReadCode();
                json.Append("null");
                break;
        }
    }

    private static void AppendExtension(StringBuilder json, WireReader reader)
    {
        var data = reader.ReadExtension(out var type);
        if (type == ReservedMessagePackExtensionTypeCode.DateTime)
        {
            json.Append(CultureInfo.InvariantCulture, $"\"{WireReader.ToDateTime(data):O}\"");
            return;
        }
        // Other extensions become a pair of type and Base64: type 5 with the bytes 1 and 2 gives
        // [5,"AQI="].
        json.Append('[').Append(type).Append(',');
        AppendBytes(json, data);
        json.Append(']');
    }

    private static void AppendText(StringBuilder json, string text)
    {
        json.Append('"');
        foreach (var unit in text)
        {
            _ = unit switch
            {
                '\b' => json.Append(@"\b"),
                '\t' => json.Append(@"\t"),
                '\n' => json.Append(@"\n"),
                '\f' => json.Append(@"\f"),
                '\r' => json.Append(@"\r"),
                '"' => json.Append("\\\""),
                '\\' => json.Append(@"\\"),
                _ => json.Append(unit),
            };
        }
        json.Append('"');
    }

    /// <summary>
    /// The Base64 alphabet has no character that needs an escape, so AppendText isn't needed.
    /// </summary>
    private static void AppendBytes(StringBuilder json, ReadOnlySpan<byte> bytes) =>
        json.Append('"').Append(Convert.ToBase64String(bytes)).Append('"');

    private static void AppendComma(StringBuilder json, int index)
    {
        if (index > 0)
            json.Append(',');
    }
}
