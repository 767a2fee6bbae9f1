using System.Buffers;
using System.Collections;
using MessagePack;

namespace Storvane.Service;

/// <summary>
/// Turns the service's records into MessagePack and back. A record needs nothing but its constructor:
/// the order of the parameters is the order on the wire, and every member is always written.
/// </summary>
public static class Codec
{
    public static byte[] Encode(object? value)
    {
        var buffer = new ArrayBufferWriter<byte>();
        var writer = new MessagePackWriter(buffer);
        Write(ref writer, value);
        writer.Flush();
        return buffer.WrittenSpan.ToArray();
    }

    /// <summary>Reads the first value of a body; what follows it is ignored. A nil body is null.</summary>
    /// <exception cref="InvalidDataException">The body does not hold a <typeparamref name="T"/>.</exception>
    public static T? Decode<T>(byte[] body) => RecordReader<T>.Read(new WireReader(body));

    /// <summary>Reads a request: its calls, with null for an empty place. A nil body is null.</summary>
    /// <param name="like">
    /// A request of the expected kind: the result has exactly its codes and parameters. Without it, calls are read as they come.
    /// </param>
    /// <exception cref="InvalidDataException">The body holds no such request.</exception>
    public static Call?[]? DecodeRequest(byte[] body, Call?[]? like = null)
    {
        var reader = new WireReader(body);
        if (reader.TryReadNil())
            return null;
        var count = reader.ReadArrayHeader();
        var calls = new Call?[like?.Length ?? count];
        for (var i = 0; i < count; i++)
        {
            if (i < calls.Length)
                calls[i] = Call.Read(reader, like?[i]);
            else
                reader.Skip();
        }
        return calls;
    }

    private static void Write(ref MessagePackWriter writer, object? value)
    {
        switch (value)
        {
            case null:
                writer.WriteNil();
                break;
            case bool flag:
                writer.Write(flag);
                break;
            case sbyte or short or int or long or Enum:
                writer.Write(Convert.ToInt64(value));
                break;
            case byte or ushort or uint or ulong:
                writer.Write(Convert.ToUInt64(value));
                break;
            case float number:
                writer.Write(number);
                break;
            case double number:
                writer.Write(number);
                break;
            case string text:
                writer.Write(text);
                break;
            case byte[] bytes:
                writer.Write(bytes);
                break;
            case DateTime time:
                writer.Write(time);
                break;
            case IDictionary map:
                writer.WriteMapHeader(map.Count);
                foreach (DictionaryEntry entry in map)
                {
                    Write(ref writer, entry.Key);
                    Write(ref writer, entry.Value);
                }
                break;
            case ICollection list:
                writer.WriteArrayHeader(list.Count);
                foreach (var item in list)
                    Write(ref writer, item);
                break;
            default:
                WriteRecord(ref writer, value);
                break;
        }
    }

    private static void WriteRecord(ref MessagePackWriter writer, object record)
    {
        var layout = RecordLayout.Of(record.GetType());
        if (layout.IsArray)
            writer.WriteArrayHeader(layout.Members.Length);
        else
            writer.WriteMapHeader(layout.Members.Length);

        foreach (var member in layout.Members)
        {
            if (!layout.IsArray)
                writer.WriteString(member.Key);
            Write(ref writer, member.Property.GetValue(record));
        }
    }
}
