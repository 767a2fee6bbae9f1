/*
 * Turns the body of a stored file back into objects. The constructor reads the class table and the
 * pooled texts, which leaves the stream at the value for ReadRoot or ReadUntypedRoot to read once.
 * Read lets a Slot decide what a value becomes; ReadUntyped builds plain dictionaries and lists,
 * and also steps over values that have no place. All methods share one stream position, so even a
 * refused value must be read to its end.
 */
using System.Collections;

namespace Storvane.Player;

/// <summary>
/// Reads the body of a stored file. The file may come from anywhere: it can only make storable records, and only so many.
/// </summary>
internal sealed class ObjectReader
{
    /// <summary>
    /// The root has depth 0, so depth 500 still passes and 501 throws. This bounds the recursion.
    /// </summary>
    private const int DeepestNesting = 500;
    private const int MostValues = 1_000_000;

    private readonly BinaryReader _input;
    private readonly Action<string>? _onError;
    private readonly Func<string, Type?>? _fallback;
    private readonly int _longestText;
    private readonly FileClass[] _classes;
    private readonly string[] _pool;
    private int _values;

    public ObjectReader(Stream body, Action<string>? onError, Func<string, Type?>? fallback, int longestText)
    {
        _input = new BinaryReader(body);
        _onError = onError;
        _fallback = fallback;
        _longestText = longestText;

        var count = _input.ReadInt32();
        if (count > ObjectWriter.MostClasses)
            throw new InvalidDataException($"unimplemented extended types {count} > {ObjectWriter.MostClasses}\n");
        _classes = new FileClass[Math.Max(count, 0)];
        for (var i = 0; i < _classes.Length; i++)
            _classes[i] = new FileClass(ReadText(), ReadTexts(_input.ReadByte()));
        _pool = ReadTexts(ReadCount());
    }

    public object? ReadRoot(Slot slot) => Read(slot, 0);

    public object? ReadUntypedRoot() => ReadUntyped(0);

    private object? Read(Slot slot, int depth)
    {
        var tag = ReadTag(depth);
        // A tag below the number of classes is the index of a record's class: with 3 classes, 0 to
        // 2 are records and higher bytes are ValueTags. An unknown tag gives null.
        if (tag < _classes.Length)
            return ReadRecord(_classes[tag], depth);
        return (ValueTag)tag switch
        {
            ValueTag.Int => Convert(_input.ReadInt32(), slot.Type),
            ValueTag.Float => Convert(_input.ReadSingle(), slot.Type),
            ValueTag.String => Convert(ReadText(), slot.Type),
            ValueTag.PooledString => Convert(ReadPooled(), slot.Type),
            ValueTag.List => ReadList(slot, depth),
            ValueTag.Dictionary => ReadDictionary(slot, depth),
            _ => null,
        };
    }

    private object? ReadRecord(FileClass stored, int depth)
    {
        // Bound at the first record of the class, so a class that is only listed is never looked
        // up or reported.
        stored.Members ??= Bind(stored);
        var record = stored.Record?.Create();
        foreach (var member in stored.Members)
        {
            if (record is null || member is null)
            {
                // The value is read and dropped: without this the next member would start in the
                // middle of it.
                ReadUntyped(depth + 1);
                continue;
            }
            var value = Read(member.Slot, depth + 1);
            if (member.Slot.Takes(value))
                member.Set(record, value);
            else
                Refuse(value, member.Slot, member.Name);
        }
        return record;
    }

    private StoredMember?[] Bind(FileClass stored)
    {
        // The fallback is asked only for names that StorableRecords doesn't know. When one is
        // given, a null from it is not reported here.
        var type = StorableRecords.Find(stored.Name) ?? _fallback?.Invoke(stored.Name);
        if (type is null && _fallback is null)
            _onError?.Invoke($"type not found: {stored.Name}");

        stored.Record = type is null ? null : StoredRecord.Of(type);
        // Names are compared exactly. A stored name with no match gets null, which keeps the array
        // in step with the file's values.
        return Array.ConvertAll(stored.MemberNames, name => stored.Record?.Members.FirstOrDefault(member => member.Name == name));
    }

    private IList? ReadList(Slot slot, int depth)
    {
        var count = ReadCount();
        if (slot.NewList is null)
        {
            _onError?.Invoke($"Array deserialisation failed: {slot.Type.Name} is not an array nor list");
            for (; count > 0; count--)
                ReadUntyped(depth + 1);
            return null;
        }

        // Gathered first, because the final size is unknown until elements have been left out, and
        // an array can't shrink afterwards.
        var items = new List<object?>();
        for (var i = 0; i < count; i++)
        {
            var item = Read(slot.Item!, depth + 1);
            if (!slot.Item!.Takes(item))
            {
                Refuse(item, slot.Item, slot.Type.IsArray ? "array" : "list");
                // In a list of int, a text is reported and becomes 0. In a list of non-nullable
                // strings a null is left out, so 3 stored elements can give 2.
                item = slot.Item.Empty;
            }
            // A refused element leaves a gap, unless the list can't hold null.
            if (slot.Item.Takes(item))
                items.Add(item);
        }

        var list = slot.NewList(items.Count);
        // An array has its length already and is filled by index; a list got only a capacity and
        // must be added to.
        for (var i = 0; i < items.Count; i++)
            if (list.IsFixedSize)
                list[i] = items[i];
            else
                list.Add(items[i]);
        return list;
    }

    private IDictionary? ReadDictionary(Slot slot, int depth)
    {
        var count = ReadCount();
        if (slot.NewDictionary is null)
        {
            _onError?.Invoke($"Dictionary deserialisation failed: {slot.Type.Name} is not a dictionary");
            for (; count > 0; count--)
            {
                ReadUntyped(depth + 1);
                ReadUntyped(depth + 1);
            }
            return null;
        }

        var map = slot.NewDictionary();
        for (var i = 0; i < count; i++)
        {
            // Key and value are both read before the test, so a refused pair doesn't shift the
            // next. Of two equal keys the first stays, whereas in ReadUntyped the last one wins.
            var key = Read(slot.Key!, depth + 1);
            var value = Read(slot.Item!, depth + 1);
            if (key is not null && slot.Key!.Takes(key) && slot.Item!.Takes(value) && !map.Contains(key))
                map.Add(key, value);
            else
                Refuse(value, slot.Key!, "dictionary");
        }
        return map;
    }

    private object? ReadUntyped(int depth)
    {
        var tag = ReadTag(depth);
        if (tag < _classes.Length)
        {
            // The class name goes under $type and no type is looked up, so classes the program
            // lacks can be read too.
            var record = new Dictionary<string, object?> { ["$type"] = _classes[tag].Name };
            foreach (var name in _classes[tag].MemberNames)
                record[name] = ReadUntyped(depth + 1);
            return record;
        }

        switch ((ValueTag)tag)
        {
            case ValueTag.Int:
                return _input.ReadInt32();
            case ValueTag.Float:
                return _input.ReadSingle();
            case ValueTag.String:
                return ReadText();
            case ValueTag.PooledString:
                return ReadPooled();
            case ValueTag.List:
                var list = new List<object?>();
                for (var count = ReadCount(); count > 0; count--)
                    list.Add(ReadUntyped(depth + 1));
                return list;
            case ValueTag.Dictionary:
                var map = new Dictionary<object, object?>();
                for (var count = ReadCount(); count > 0; count--)
                {
                    var key = ReadUntyped(depth + 1);
                    var value = ReadUntyped(depth + 1);
                    if (key is not null)
                        map[key] = value;
                }
                return map;
            default:
                return null;
        }
    }

    private string ReadText()
    {
        // The whole text is read before it is cut, so the stream stands at the next item. Class
        // and member names are cut as well.
        var text = _input.ReadString();
        if (text.Length <= _longestText)
            return text;
        _onError?.Invoke($"a text of {text.Length:N0} characters is cut");
        return text[.._longestText];
    }

    private string ReadPooled()
    {
        // The width follows the size of the pool and must keep the same bounds as
        // ObjectWriter.WriteText: 255 texts take one byte, 256 take two.
        var index = _pool.Length switch
        {
            <= byte.MaxValue => _input.ReadByte(),
            <= ushort.MaxValue => _input.ReadUInt16(),
            _ => _input.ReadInt32(),
        };
        return index >= 0 && index < _pool.Length ? _pool[index] : throw new InvalidDataException($"no text {index}");
    }

    private byte ReadTag(int depth)
    {
        if (depth > DeepestNesting || ++_values > MostValues)
            throw new InvalidDataException("nested too deeply, or too many values");
        return _input.ReadByte();
    }

    /// <summary>Each item takes at least a byte, so a count above the number of bytes left means that the file is damaged.</summary>
    private int ReadCount()
    {
        var count = _input.ReadInt32();
        // This needs a stream that knows its length. With 10 bytes left, a count of 11 throws
        // before anything is allocated for it.
        var most = Math.Min(MostValues, _input.BaseStream.Length - _input.BaseStream.Position);
        return count >= 0 && count <= most ? count : throw new EndOfStreamException();
    }

    private string[] ReadTexts(int count)
    {
        var texts = new string[count];
        for (var i = 0; i < count; i++)
            texts[i] = ReadText();
        return texts;
    }

    /// <summary>
    /// Zero and negative numbers are false, and an enum takes a number even if it has no such
    /// member. For other types the int comes back unchanged, for Slot.Takes to judge.
    /// </summary>
    private static object Convert(int number, Type wanted)
    {
        if (wanted == typeof(bool))
            return number > 0;
        if (wanted == typeof(float))
            return (float)number;
        return wanted.IsEnum ? Enum.ToObject(wanted, number) : number;
    }

    /// <summary>
    /// The cast cuts toward zero, 2.9 to 2 and -2.9 to -2. Without the cast to object both branches
    /// would become float, and an int member would refuse the result.
    /// </summary>
    private static object Convert(float number, Type wanted) => wanted == typeof(int) ? (int)number : (object)number;

    private static object Convert(string text, Type wanted)
    {
        if (!wanted.IsEnum)
            return text;
        // An unknown name throws and ends the reading, whereas Refuse only reports.
        return Enum.TryParse(wanted, text, ignoreCase: true, out var choice)
            ? choice
            : throw new InvalidDataException($"{wanted.Name} has no value {text}");
    }

    private void Refuse(object? value, Slot slot, string place)
    {
        // Older files hold null for members that may not be null any more. That is no error: the member keeps its value.
        if (value is not null || slot.Type.IsValueType)
            _onError?.Invoke($"Invalid cast: {value?.GetType().Name} to {slot.Type.Name} in {place}");
    }

    private sealed class FileClass(string name, string[] memberNames)
    {
        public readonly string Name = name;
        public readonly string[] MemberNames = memberNames;

        /// <summary>Null when the program has no such record: its members are passed over.</summary>
        public StoredRecord? Record;

        /// <summary>In the file's order, null for those the record no longer has. Looked up when the first record is read.</summary>
        public StoredMember?[]? Members;
    }
}
