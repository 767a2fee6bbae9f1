using System.Buffers.Binary;
using System.Collections;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Text;
using MessagePack;

namespace Storvane.Service;

/// <summary>
/// Reads the forms that the service's answers use. Two are looser than the format asks for: an empty array
/// stands for an empty map, and a float for a 32-bit integer. Bodies come from outside, so counts are checked
/// against the bytes left, and their sum and the nesting have a limit; every fault is an <see cref="InvalidDataException"/>.
/// </summary>
internal sealed class WireReader(byte[] body)
{
    public const int MaxDepth = 100;

    /// <summary>Far more than any real body has. An empty record takes one byte there, but a hundred in memory.</summary>
    private const int MaxItems = 500_000;

    private int _position;
    private int _items;

    /// <summary>The byte with which the next value begins.</summary>
    public byte NextCode => _position < body.Length ? body[_position] : throw Truncated();

    public MessagePackType NextType => MessagePackCode.ToMessagePackType(NextCode);

    public bool TryReadNil()
    {
        if (NextCode != MessagePackCode.Nil)
            return false;
        _position++;
        return true;
    }

    public bool ReadBoolean() => ReadCode() switch
    {
        MessagePackCode.True => true,
        MessagePackCode.False => false,
        _ => throw new InvalidDataException("code is invalid."),
    };

    public int ReadInt32() => NextType == MessagePackType.Float ? (int)ReadDouble() : ReadInteger<int>();

    /// <summary>Refuses what is stored wider than the type, and signed forms for an unsigned type.</summary>
    public T ReadInteger<T>() where T : IBinaryInteger<T>, IMinMaxValue<T>
    {
        var code = ReadCode();
        var isSigned = T.IsNegative(T.MinValue);
        if (code <= MessagePackCode.MaxFixInt)
            return T.CreateTruncating(code);
        if (code >= MessagePackCode.MinNegativeFixInt && isSigned)
            return T.CreateTruncating((sbyte)code);

        var length = code switch
        {
            >= MessagePackCode.UInt8 and <= MessagePackCode.UInt64 when typeof(T) != typeof(sbyte) => 1 << (code - MessagePackCode.UInt8),
            >= MessagePackCode.Int8 and <= MessagePackCode.Int64 when isSigned => 1 << (code - MessagePackCode.Int8),
            _ => throw Invalid(code),
        };
        if (length > Unsafe.SizeOf<T>())
            throw Invalid(code);
        var bytes = Take(length);
        return T.TryReadBigEndian(bytes, isUnsigned: code <= MessagePackCode.UInt64, out var value)
            ? value
            : throw new InvalidDataException($"number is too large: {new BigInteger(bytes, isUnsigned: true, isBigEndian: true)}");
    }

    public float ReadSingle() => NextCode == MessagePackCode.Float32 ? (float)ReadDouble() : (float)ReadInteger<Int128>();

    public double ReadDouble()
    {
        switch (NextCode)
        {
            case MessagePackCode.Float32:
                _position++;
                return BinaryPrimitives.ReadSingleBigEndian(Take(4));
            case MessagePackCode.Float64:
                _position++;
                return BinaryPrimitives.ReadDoubleBigEndian(Take(8));
            default:
                return (double)ReadInteger<Int128>();
        }
    }

    public string? ReadString() => TryReadNil() ? null : Encoding.UTF8.GetString(ReadText());

    public byte[]? ReadBytes() => TryReadNil() ? null : ReadBinary().ToArray();

    /// <summary>A time in UTC.</summary>
    public DateTime ReadDateTime()
    {
        var code = NextCode;
        if (code is not (MessagePackCode.FixExt4 or MessagePackCode.FixExt8 or MessagePackCode.Ext8))
            throw Invalid(code);
        var data = ReadExtension(out var type);
        if (type != ReservedMessagePackExtensionTypeCode.DateTime || code == MessagePackCode.Ext8 && data.Length != 12)
            throw new InvalidDataException($"typeCode is invalid. typeCode:{type}");
        return ToDateTime(data);
    }

    /// <summary>The time in the data of an extension of that type.</summary>
    public static DateTime ToDateTime(ReadOnlySpan<byte> data)
    {
        var (nanoseconds, seconds) = data.Length switch
        {
            4 => (0, BinaryPrimitives.ReadUInt32BigEndian(data)),
            8 => ((long)(BinaryPrimitives.ReadUInt64BigEndian(data) >> 34), BinaryPrimitives.ReadInt64BigEndian(data) & 0x3_FFFF_FFFF),
            12 => (BinaryPrimitives.ReadUInt32BigEndian(data), BinaryPrimitives.ReadInt64BigEndian(data[4..])),
            var length => throw new InvalidDataException($"a time can't take {length} bytes"),
        };
        if (nanoseconds >= 1_000_000_000 ||
            seconds < DateTimeOffset.MinValue.ToUnixTimeSeconds() || seconds > DateTimeOffset.MaxValue.ToUnixTimeSeconds())
            throw new InvalidDataException($"time is out of range: {seconds} s and {nanoseconds} ns");
        return DateTime.UnixEpoch.AddTicks(seconds * TimeSpan.TicksPerSecond + nanoseconds / TimeSpan.NanosecondsPerTick);
    }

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

    /// <summary>Reads a text, a whole number or a list of texts; with an example, only a value of the same kind.</summary>
    public object? ReadParameter(object? example) => example switch
    {
        string => ReadString(),
        int or Enum => ReadInt32(),
        ICollection => ReadList<string>(),
        _ => NextType switch
        {
            MessagePackType.Integer => ReadInt32(),
            MessagePackType.Array => ReadList<string>(),
            _ => ReadString(),
        },
    };

    public int ReadArrayHeader()
    {
        var code = ReadCode();
        return Items(code switch
        {
            >= MessagePackCode.MinFixArray and <= MessagePackCode.MaxFixArray => code - MessagePackCode.MinFixArray,
            MessagePackCode.Array16 or MessagePackCode.Array32 => ReadSize(2 << (code - MessagePackCode.Array16)),
            _ => throw Invalid(code),
        });
    }

    public int ReadMapHeader()
    {
        var code = ReadCode();
        return Items(code switch
        {
            >= MessagePackCode.MinFixMap and <= MessagePackCode.MaxFixMap => code - MessagePackCode.MinFixMap,
            MessagePackCode.MinFixArray => 0,
            MessagePackCode.Map16 or MessagePackCode.Map32 => ReadSize(2 << (code - MessagePackCode.Map16)),
            _ => throw Invalid(code),
        });
    }

    /// <summary>Lets a whole array stand for an empty map.</summary>
    public int ReadMapHeaderOrSkipArray()
    {
        if (NextType != MessagePackType.Array)
            return ReadMapHeader();
        Skip();
        return 0;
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

    public ReadOnlySpan<byte> ReadExtension(out sbyte type)
    {
        var code = ReadCode();
        var length = code switch
        {
            >= MessagePackCode.FixExt1 and <= MessagePackCode.FixExt16 => 1 << (code - MessagePackCode.FixExt1),
            >= MessagePackCode.Ext8 and <= MessagePackCode.Ext32 => ReadSize(1 << (code - MessagePackCode.Ext8)),
            _ => throw Invalid(code),
        };
        type = (sbyte)ReadCode();
        return Take(length);
    }

    public byte ReadCode() => _position < body.Length ? body[_position++] : throw Truncated();

    public void Skip() => Skip(MaxDepth);

    private void Skip(int depth)
    {
        if (depth == 0)
            throw new InvalidDataException("values are nested too deeply");

        switch (NextType)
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
            case MessagePackType.Binary:
                ReadBinary();
                break;
            case MessagePackType.Extension:
                ReadExtension(out _);
                break;
            case MessagePackType.Unknown:
                throw Invalid(NextCode);
            default:
                Take(ReadCode() switch
                {
                    MessagePackCode.UInt8 or MessagePackCode.Int8 => 1,
                    MessagePackCode.UInt16 or MessagePackCode.Int16 => 2,
                    MessagePackCode.UInt32 or MessagePackCode.Int32 or MessagePackCode.Float32 => 4,
                    MessagePackCode.UInt64 or MessagePackCode.Int64 or MessagePackCode.Float64 => 8,
                    _ => 0,
                });
                break;
        }
    }

    private ReadOnlySpan<byte> ReadText()
    {
        var code = ReadCode();
        return Take(code switch
        {
            >= MessagePackCode.MinFixStr and <= MessagePackCode.MaxFixStr => code - MessagePackCode.MinFixStr,
            >= MessagePackCode.Str8 and <= MessagePackCode.Str32 => ReadSize(1 << (code - MessagePackCode.Str8)),
            _ => throw Invalid(code),
        });
    }

    private ReadOnlySpan<byte> ReadBinary()
    {
        var code = ReadCode();
        return Take(code is >= MessagePackCode.Bin8 and <= MessagePackCode.Bin32
            ? ReadSize(1 << (code - MessagePackCode.Bin8))
            : throw Invalid(code));
    }

    /// <summary>A length or a count that takes 1, 2 or 4 bytes.</summary>
    private int ReadSize(int width) => width switch
    {
        1 => ReadCode(),
        2 => BinaryPrimitives.ReadUInt16BigEndian(Take(2)),
        _ => (int)Math.Min(BinaryPrimitives.ReadUInt32BigEndian(Take(4)), int.MaxValue),
    };

    private ReadOnlySpan<byte> Take(int length)
    {
        var taken = body.AsSpan(_position, Fitting(length));
        _position += length;
        return taken;
    }

    private int Items(int count)
    {
        // Any item takes at least one byte.
        _items += Fitting(count);
        return _items <= MaxItems ? count : throw new InvalidDataException("body holds too many values");
    }

    private int Fitting(int length) => length <= body.Length - _position ? length : throw Truncated();

    private static InvalidDataException Invalid(byte code) =>
        new($"code is invalid. code:{code} format:{MessagePackCode.ToFormatName(code)}");

    private static InvalidDataException Truncated() => new("body ends inside a value");
}
