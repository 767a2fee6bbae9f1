using System.Buffers;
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
    public static string Render(ReadOnlyMemory<byte> body)
    {
        if (body.IsEmpty)
            return "";
        var json = new StringBuilder();
        var reader = new MessagePackReader(body);
        Append(json, ref reader);
        return json.ToString();
    }

    private static void Append(StringBuilder json, ref MessagePackReader reader)
    {
        switch (reader.NextMessagePackType)
        {
            case MessagePackType.Integer when reader.NextCode is >= MessagePackCode.Int8 and <= MessagePackCode.Int64
                or >= MessagePackCode.MinNegativeFixInt:
                json.Append(CultureInfo.InvariantCulture, $"{reader.ReadInt64()}");
                break;
            case MessagePackType.Integer:
                json.Append(CultureInfo.InvariantCulture, $"{reader.ReadUInt64()}");
                break;
            case MessagePackType.Boolean:
                json.Append(reader.ReadBoolean() ? "true" : "false");
                break;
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
                AppendBytes(json, reader.ReadBytes()!.Value);
                break;
            case MessagePackType.Array:
                json.Append('[');
                for (var (i, count) = (0, reader.ReadArrayHeader()); i < count; i++)
                {
                    AppendComma(json, i);
                    Append(json, ref reader);
                }
                json.Append(']');
                break;
            case MessagePackType.Map:
                json.Append('{');
                for (var (i, count) = (0, reader.ReadMapHeader()); i < count; i++)
                {
                    AppendComma(json, i);
                    AppendKey(json, ref reader);
                    json.Append(':');
                    Append(json, ref reader);
                }
                json.Append('}');
                break;
            case MessagePackType.Extension:
                AppendExtension(json, ref reader);
                break;
            default:
                reader.ReadRaw(1);
                json.Append("null");
                break;
        }
    }

    private static void AppendKey(StringBuilder json, ref MessagePackReader reader)
    {
        var quote = reader.NextMessagePackType is MessagePackType.String or MessagePackType.Binary ? "" : "\"";
        json.Append(quote);
        Append(json, ref reader);
        json.Append(quote);
    }

    private static void AppendExtension(StringBuilder json, ref MessagePackReader reader)
    {
        var header = reader.ReadExtensionFormatHeader();
        if (header.TypeCode == ReservedMessagePackExtensionTypeCode.DateTime)
        {
            json.Append(CultureInfo.InvariantCulture, $"\"{reader.ReadDateTime(header):O}\"");
            return;
        }
        json.Append('[').Append(header.TypeCode).Append(',');
        AppendBytes(json, reader.ReadRaw(header.Length));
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

    private static void AppendBytes(StringBuilder json, ReadOnlySequence<byte> bytes) =>
        json.Append('"').Append(Convert.ToBase64String(bytes.ToArray())).Append('"');

    private static void AppendComma(StringBuilder json, int index)
    {
        if (index > 0)
            json.Append(',');
    }
}
