/*
 * Turns a value into bytes in two passes over it. The first writes to a null output and only fills
 * the class table and the count of each text; from those come the pool and the tables, and the
 * second pass writes the real bytes. Both passes must meet the same classes and texts, so the
 * value must not change during Write. ObjectReader expects exactly this layout, so the two classes
 * must change together.
 */
using System.Collections;
using System.Globalization;

namespace Storvane.Player;

/// <summary>Writes the body of a stored file: its classes, the texts it repeats, then its value.</summary>
internal sealed class ObjectWriter
{
    /// <summary>
    /// A class index shares one byte with the numbers of ValueTag, so those must lie above 126, the
    /// highest index.
    /// </summary>
    internal const int MostClasses = 127;

    private readonly bool _enumsAsStrings;
    private readonly Dictionary<Type, int> _classes = [];
    private readonly Dictionary<string, int> _uses = [];
    private Dictionary<string, int> _pool = [];
    private BinaryWriter _output = BinaryWriter.Null;

    private ObjectWriter(bool enumsAsStrings) => _enumsAsStrings = enumsAsStrings;

    public static byte[] Write(object? value, bool enumsAsStrings)
    {
        // The tables stand before the value, so it is written twice: the first time only to learn what belongs in them.
        var writer = new ObjectWriter(enumsAsStrings);
        writer.WriteValue(value);
        // The index is a text's place among the repeated ones: if a is used once, b 3 times and c
        // twice, b gets 0 and c gets 1. WriteTables must list the texts in this order.
        writer._pool = writer._uses.Where(use => use.Value > 1).Select((use, index) => (use.Key, index)).ToDictionary();

        var body = new MemoryStream();
        writer._output = new BinaryWriter(body);
        writer.WriteTables();
        writer.WriteValue(value);
        return body.ToArray();
    }

    private void WriteTables()
    {
        _output.Write(_classes.Count);
        foreach (var type in _classes.Keys)
        {
            // The names come from the same array that WriteValue walks, so the first value belongs
            // to the first name, and so on.
            var members = StoredRecord.Of(type).Members;
            _output.Write(StorableRecords.NameOf(type)!);
            _output.Write((byte)members.Length);
            foreach (var member in members)
                _output.Write(member.Name);
        }

        _output.Write(_pool.Count);
        foreach (var text in _pool.Keys)
            _output.Write(text);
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
                _output.Write(number);
                break;
            case string text:
                WriteText(text);
                break;
            case Enum choice when _enumsAsStrings:
                WriteText(choice.ToString());
                break;
            case Enum choice:
                WriteInt(Convert.ToInt32(choice, CultureInfo.InvariantCulture));
                break;
            // This must stand before ICollection, which a dictionary also is: its pairs would
            // otherwise be taken for list elements.
            case IDictionary map:
                WriteTag(ValueTag.Dictionary);
                _output.Write(map.Count);
                foreach (DictionaryEntry entry in map)
                {
                    WriteValue(entry.Key);
                    WriteValue(entry.Value);
                }
                break;
            case ICollection list:
                WriteTag(ValueTag.List);
                _output.Write(list.Count);
                foreach (var item in list)
                    WriteValue(item);
                break;
            default:
                // The class is the value's own, not the declared one, so a PremiumChoice in a list
                // of Choice stays one.
                _output.Write((byte)IndexOf(value.GetType()));
                foreach (var member in StoredRecord.Of(value.GetType()).Members)
                    WriteValue(member.Get(value));
                break;
        }
    }

    private int IndexOf(Type type)
    {
        if (_classes.TryGetValue(type, out var index))
            return index;
        if (StorableRecords.NameOf(type) is null)
        {
            var reason = type.IsPrimitive ? "" : $": it is missing in {nameof(StorableRecords)}";
            throw new NotSupportedException($"BinarySerializer: unsupported type {type.FullName}{reason}");
        }
        if (_classes.Count == MostClasses)
            throw new NotSupportedException($"BinarySerializer: more than {MostClasses} classes");

        // Indexes go by first appearance. The second pass finds its classes here and adds none, as
        // the table is written by then.
        _classes.Add(type, _classes.Count);
        return _classes.Count - 1;
    }

    private void WriteText(string text)
    {
        _uses[text] = _uses.GetValueOrDefault(text) + 1;
        // Nothing is in the pool during the first pass. In the second, a text used once is still
        // written in place.
        if (!_pool.TryGetValue(text, out var index))
        {
            WriteTag(ValueTag.String);
            _output.Write(text);
            return;
        }

        WriteTag(ValueTag.PooledString);
        // The width follows the pool's size, not the index, since the size is what the reader
        // knows beforehand.
        if (_pool.Count <= byte.MaxValue)
            _output.Write((byte)index);
        else if (_pool.Count <= ushort.MaxValue)
            _output.Write((ushort)index);
        else
            _output.Write(index);
    }

    private void WriteInt(int number)
    {
        WriteTag(ValueTag.Int);
        _output.Write(number);
    }

    private void WriteTag(ValueTag tag) => _output.Write((byte)tag);
}
