using System.Collections;
using System.Globalization;

namespace Storvane.Player;

/// <summary>Writes the body of a stored file: its classes, the texts it repeats, then its value.</summary>
internal sealed class ObjectWriter
{
    internal const int MostClasses = 127;

    private readonly bool enumsAsStrings;
    private readonly Dictionary<Type, int> classes = [];
    private readonly Dictionary<string, int> uses = [];
    private Dictionary<string, int> pool = [];
    private BinaryWriter output = BinaryWriter.Null;

    private ObjectWriter(bool enumsAsStrings) => this.enumsAsStrings = enumsAsStrings;

    public static byte[] Write(object? value, bool enumsAsStrings)
    {
        // The tables stand before the value, so it is written twice: the first time only to learn what belongs in them.
        var writer = new ObjectWriter(enumsAsStrings);
        writer.WriteValue(value);
        writer.pool = writer.uses.Where(use => use.Value > 1).Select((use, index) => (use.Key, index)).ToDictionary();

        var body = new MemoryStream();
        writer.output = new BinaryWriter(body);
        writer.WriteTables();
        writer.WriteValue(value);
        return body.ToArray();
    }

    private void WriteTables()
    {
        output.Write(classes.Count);
        foreach (var type in classes.Keys)
        {
            var members = StoredRecord.Of(type).Members;
            output.Write(StorableRecords.NameOf(type)!);
            output.Write((byte)members.Length);
            foreach (var member in members)
                output.Write(member.Name);
        }

        output.Write(pool.Count);
        foreach (var text in pool.Keys)
            output.Write(text);
    }

    private void WriteValue(object? value)
    {
        switch (value)
        {
            case null:
                WriteTag(ValueTag.Null);
                break;
            case int number:
                WriteInt(number);
                break;
            case bool flag:
                WriteInt(flag ? 1 : 0);
                break;
            case float number:
                WriteTag(ValueTag.Float);
                output.Write(number);
                break;
            case string text:
                WriteText(text);
                break;
            case Enum choice when enumsAsStrings:
                WriteText(choice.ToString());
                break;
            case Enum choice:
                WriteInt(Convert.ToInt32(choice, CultureInfo.InvariantCulture));
                break;
            case IDictionary map:
                WriteTag(ValueTag.Dictionary);
                output.Write(map.Count);
                foreach (DictionaryEntry entry in map)
                {
                    WriteValue(entry.Key);
                    WriteValue(entry.Value);
                }
                break;
            case ICollection list:
                WriteTag(ValueTag.List);
                output.Write(list.Count);
                foreach (var item in list)
                    WriteValue(item);
                break;
            default:
                output.Write((byte)IndexOf(value.GetType()));
                foreach (var member in StoredRecord.Of(value.GetType()).Members)
                    WriteValue(member.Get(value));
                break;
        }
    }

    private int IndexOf(Type type)
    {
        if (classes.TryGetValue(type, out var index))
            return index;
        if (StorableRecords.NameOf(type) is null)
            throw new NotSupportedException($"BinarySerializer: unsupported type {type.FullName}");
        if (classes.Count == MostClasses)
            throw new NotSupportedException($"BinarySerializer: more than {MostClasses} classes");

        classes.Add(type, classes.Count);
        return classes.Count - 1;
    }

    private void WriteText(string text)
    {
        uses[text] = uses.GetValueOrDefault(text) + 1;
        if (!pool.TryGetValue(text, out var index))
        {
            WriteTag(ValueTag.String);
            output.Write(text);
            return;
        }

        WriteTag(ValueTag.PooledString);
        if (pool.Count <= byte.MaxValue)
            output.Write((byte)index);
        else if (pool.Count <= ushort.MaxValue)
            output.Write((ushort)index);
        else
            output.Write(index);
    }

    private void WriteInt(int number)
    {
        WriteTag(ValueTag.Int);
        output.Write(number);
    }

    private void WriteTag(ValueTag tag) => output.Write((byte)tag);
}
