using System.Buffers.Binary;
using System.Collections;
using System.Text;
using MessagePack;

namespace Storvane.Service;

/// <summary>
/// Reads the forms that the service's answers use. Two are looser than the format asks for: an empty array
/// stands for an empty map, and a float for an integer. Bodies come from outside, so counts are checked
/// against the bytes left and nesting has a limit; every fault is an <see cref="InvalidDataException"/>.
/// </summary>
internal sealed class WireReader(byte[] body)
{
    private const int MaxDepth = 100;

    private int _position;

    public bool TryReadNil()
    {
        if (Peek() != MessagePackCode.Nil)
            return false;
        _position++;
        return true;
    }

    public bool ReadBoolean() => Next() switch
    {
        MessagePackCode.True => true,
        MessagePackCode.False => false,
        _ => throw new InvalidDataException("code is invalid."),
    };

    public int ReadInt32()
    {
        var code = Next();
        return code switch
        {
            <= MessagePackCode.MaxFixInt => code,
            >= MessagePackCode.MinNegativeFixInt => (sbyte)code,
            MessagePackCode.UInt8 => Take(1)[0],
            MessagePackCode.UInt16 => BinaryPrimitives.ReadUInt16BigEndian(Take(2)),
            MessagePackCode.UInt32 => Size(BinaryPrimitives.ReadUInt32BigEndian(Take(4))),
            MessagePackCode.Int8 => (sbyte)Take(1)[0],
            MessagePackCode.Int16 => BinaryPrimitives.ReadInt16BigEndian(Take(2)),
            MessagePackCode.Int32 => BinaryPrimitives.ReadInt32BigEndian(Take(4)),
            MessagePackCode.Float32 => (int)BinaryPrimitives.ReadSingleBigEndian(Take(4)),
            MessagePackCode.Float64 => (int)BinaryPrimitives.ReadDoubleBigEndian(Take(8)),
            _ => throw Invalid(code),
        };
    }

    public string? ReadString() => TryReadNil() ? null : Encoding.UTF8.GetString(ReadText());

    public IReadOnlyList<T?>? ReadList<T>()
    {
        if (TryReadNil())
            return null;
        var read = RecordReader<T>.Read;
        var items = new T?[ReadArrayHeader()];
        for (var i = 0; i < items.Length; i++)
            items[i] = read(this);
        return items;
    }

    public IReadOnlyDictionary<string, T?>? ReadDictionary<T>()
    {
        if (TryReadNil())
            return null;
        var entries = new Dictionary<string, T?>();
        for (var left = ReadMapHeader(); left > 0; left--)
        {
            var key = ReadString();
            if (key is null || !entries.TryAdd(key, RecordReader<T>.Read(this)))
                throw new InvalidDataException($"key is missing or occurs twice: {key}");
        }
        return entries;
    }

    /// <summary>Reads a parameter of a call: a text, a whole number or a list of texts, and only the kind of the example if there is one.</summary>
    public object? ReadParameter(object? example) => example switch
    {
        string => ReadString(),
        int or Enum => ReadInt32(),
        ICollection => ReadList<string>(),
        _ => MessagePackCode.ToMessagePackType(Peek()) switch
        {
            MessagePackType.Integer => ReadInt32(),
            MessagePackType.Array => ReadList<string>(),
            _ => ReadString(),
        },
    };

    public int ReadArrayHeader()
    {
        var code = Next();
        return Fitting(code switch
        {
            >= MessagePackCode.MinFixArray and <= MessagePackCode.MaxFixArray => code - MessagePackCode.MinFixArray,
            MessagePackCode.Array16 => BinaryPrimitives.ReadUInt16BigEndian(Take(2)),
            MessagePackCode.Array32 => Size(BinaryPrimitives.ReadUInt32BigEndian(Take(4))),
            _ => throw Invalid(code),
        });
    }

    public int ReadMapHeader()
    {
        var code = Next();
        return Fitting(code switch
        {
            >= MessagePackCode.MinFixMap and <= MessagePackCode.MaxFixMap => code - MessagePackCode.MinFixMap,
            MessagePackCode.MinFixArray => 0,
            MessagePackCode.Map16 => BinaryPrimitives.ReadUInt16BigEndian(Take(2)),
            MessagePackCode.Map32 => Size(BinaryPrimitives.ReadUInt32BigEndian(Take(4))),
            _ => throw Invalid(code),
        });
    }

    /// <summary>Finds the next key among the known ones, trying the expected one first; -1 for any other key.</summary>
    public int ReadKey(byte[][] known, int expected)
    {
        if (TryReadNil())
            return -1;
        var key = ReadText();
        if (expected < known.Length && key.SequenceEqual(known[expected]))
            return expected;
        for (var i = 0; i < known.Length; i++)
        {
            if (key.SequenceEqual(known[i]))
                return i;
        }
        return -1;
    }

    public void Skip() => Skip(MaxDepth);

    private void Skip(int depth)
    {
        if (depth == 0)
            throw new InvalidDataException("values are nested too deeply");

        var code = Peek();
        switch (MessagePackCode.ToMessagePackType(code))
        {
            case MessagePackType.Array:
                for (var left = ReadArrayHeader(); left > 0; left--)
                    Skip(depth - 1);
                break;
            case MessagePackType.Map:
                for (var left = 2L * ReadMapHeader(); left > 0; left--)
                    Skip(depth - 1);
                break;
            case MessagePackType.String:
                ReadText();
                break;
            case MessagePackType.Unknown:
                throw Invalid(code);
            default:
                _position++;
                Take(code switch
                {
                    MessagePackCode.UInt8 or MessagePackCode.Int8 => 1,
                    MessagePackCode.UInt16 or MessagePackCode.Int16 or MessagePackCode.FixExt1 => 2,
                    MessagePackCode.FixExt2 => 3,
                    MessagePackCode.UInt32 or MessagePackCode.Int32 or MessagePackCode.Float32 => 4,
                    MessagePackCode.FixExt4 => 5,
                    MessagePackCode.UInt64 or MessagePackCode.Int64 or MessagePackCode.Float64 => 8,
                    MessagePackCode.FixExt8 => 9,
                    MessagePackCode.FixExt16 => 17,
                    MessagePackCode.Bin8 => Take(1)[0],
                    MessagePackCode.Bin16 => BinaryPrimitives.ReadUInt16BigEndian(Take(2)),
                    MessagePackCode.Bin32 => Size(BinaryPrimitives.ReadUInt32BigEndian(Take(4))),
                    MessagePackCode.Ext8 => 1 + Take(1)[0],
                    MessagePackCode.Ext16 => 1 + BinaryPrimitives.ReadUInt16BigEndian(Take(2)),
                    MessagePackCode.Ext32 => 1 + Fitting(Size(BinaryPrimitives.ReadUInt32BigEndian(Take(4)))),
                    _ => 0,
                });
                break;
        }
    }

    private ReadOnlySpan<byte> ReadText()
    {
        var code = Next();
        return Take(code switch
        {
            >= MessagePackCode.MinFixStr and <= MessagePackCode.MaxFixStr => code - MessagePackCode.MinFixStr,
            MessagePackCode.Str8 => Take(1)[0],
            MessagePackCode.Str16 => BinaryPrimitives.ReadUInt16BigEndian(Take(2)),
            MessagePackCode.Str32 => Size(BinaryPrimitives.ReadUInt32BigEndian(Take(4))),
            _ => throw Invalid(code),
        });
    }

    private byte Peek() => _position < body.Length ? body[_position] : throw Truncated();

    private byte Next() => _position < body.Length ? body[_position++] : throw Truncated();

    private ReadOnlySpan<byte> Take(int length)
    {
        var taken = body.AsSpan(_position, Fitting(length));
        _position += length;
        return taken;
    }

    /// <summary>Any item takes at least one byte, so no honest count is larger than the rest of the body.</summary>
    private int Fitting(int count) => count <= body.Length - _position ? count : throw Truncated();

    private static int Size(uint value) =>
        value <= int.MaxValue ? (int)value : throw new InvalidDataException($"number is too large: {value}");

    private static InvalidDataException Invalid(byte code) =>
        new($"code is invalid. code:{code} format:{MessagePackCode.ToFormatName(code)}");

    private static InvalidDataException Truncated() => new("body ends inside a value");
}
