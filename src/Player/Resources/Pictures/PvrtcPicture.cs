using System.Buffers.Binary;
using System.Numerics;
using System.Runtime.Intrinsics;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// PVRTC, the first generation. Each word of 8 bytes holds two colours, which are interpolated between neighbouring words, and a weight
/// for each of its pixels: how much of the second colour is mixed into the first.
/// </summary>
internal sealed class PvrtcPicture
{
    private const int WordHeight = 4;

    /// <summary>In eighths. Words in the other mode use the second table, whose third entry also makes a pixel transparent.</summary>
    private static readonly int[] Weights = [0, 3, 5, 8], OtherWeights = [0, 4, 4, 8];

    private static readonly Vector128<int> AlphaOnly = Vector128.Create(0, 0, 0, -1);

    private readonly int _wordWidth;
    private readonly int _columns, _rows;
    private readonly ulong[] _words;

    /// <summary>Red, green and blue have 5 bits, alpha has 4.</summary>
    private readonly Vector128<int>[] _first, _second;

    private PvrtcPicture(ReadOnlySpan<byte> data, int width, int height, int bits)
    {
        if (!BitOperations.IsPow2(width) || !BitOperations.IsPow2(height) || (long)width * height * bits / 8 > data.Length)
            throw new InvalidDataException($"{data.Length} bytes are no picture of {width}×{height} pixels.");

        _wordWidth = 16 / bits;
        (_columns, _rows) = (Math.Max(width / _wordWidth, 2), Math.Max(height / WordHeight, 2));
        // Graphics cards need at least two words in each direction, but some files of small pictures have fewer.
        if (_columns * _rows > data.Length / sizeof(ulong))
            (_columns, _rows) = (Math.Max(width / _wordWidth, 1), Math.Max(height / WordHeight, 1));

        _words = new ulong[_columns * _rows];
        (_first, _second) = (new Vector128<int>[_words.Length], new Vector128<int>[_words.Length]);
        for (var i = 0; i < _words.Length; i++)
        {
            var word = BinaryPrimitives.ReadUInt64LittleEndian(data[(Place(i % _columns, i / _columns) * sizeof(ulong))..]);
            _words[i] = word;
            _first[i] = Color((int)(word >> 32) & 0xFFFF, blueBits: 4);
            _second[i] = Color((int)(word >> 48), blueBits: 5);
        }
    }

    /// <param name="bits">2 or 4 for a pixel.</param>
    public static Texture Read(ReadOnlySpan<byte> data, int width, int height, int bits, bool hasAlpha)
    {
        var picture = new PvrtcPicture(data, width, height, bits);
        var rgba = new byte[width * height * 4];
        for (var i = 0; i < width * height; i++)
        {
            var pixel = picture.Pixel(i % width, i / width);
            for (var channel = 0; channel < 4; channel++)
                rgba[i * 4 + channel] = (byte)pixel[channel];
            if (!hasAlpha)
                rgba[i * 4 + 3] = 255;
        }
        return Texture.FromPixels(width, height, rgba);
    }

    private Vector128<int> Pixel(int x, int y)
    {
        var (weight, isClear) = (0, false);
        if (_wordWidth == 8)
            weight = WeightOf2Bits(x, y);
        else
        {
            var word = WordAt(x, y);
            var choice = Stored(word, x, y);
            (weight, isClear) = HasMode(word) ? (OtherWeights[choice], choice == 2) : (Weights[choice], false);
        }
        var pixel = (Interpolate(_first, x, y) * (8 - weight) + Interpolate(_second, x, y) * weight) >> 3;
        return isClear ? Vector128.AndNot(pixel, AlphaOnly) : pixel;
    }

    /// <summary>A word's colour is that of its middle. Between the middles it is interpolated, also across the picture's edges.</summary>
    private Vector128<int> Interpolate(Vector128<int>[] colors, int x, int y)
    {
        (x, y) = (x + (_columns - 1) * _wordWidth + _wordWidth / 2, y + (_rows - 1) * WordHeight + WordHeight / 2);
        var (left, right) = (x / _wordWidth % _columns, (x / _wordWidth + 1) % _columns);
        var (top, bottom) = (y / WordHeight % _rows * _columns, (y / WordHeight + 1) % _rows * _columns);
        var (dx, dy) = (x % _wordWidth, y % WordHeight);
        var sum = (colors[top + left] * (_wordWidth - dx) + colors[top + right] * dx) * (WordHeight - dy)
            + (colors[bottom + left] * (_wordWidth - dx) + colors[bottom + right] * dx) * dy;

        // The sum has 4 or 5 bits more than the colours; the result has 8 for each channel.
        var more = _wordWidth == 8 ? 5 : 4;
        return Vector128.ConditionalSelect(AlphaOnly, (sum >> (more - 4)) + (sum >> more), (sum >> (more - 3)) + (sum >> (more + 2)));
    }

    /// <summary>
    /// A word has one bit for each pixel or, in its other mode, two bits for every other pixel. The rest take the mean of their neighbours.
    /// </summary>
    private int WeightOf2Bits(int x, int y)
    {
        var word = WordAt(x, y);
        if (!HasMode(word))
            return (int)(word >> (y % 4 * 8 + x % 8) & 1) * 8;
        if ((x + y) % 2 == 0)
            return Weights[Stored(word, x, y)];

        var (width, height) = (_columns * _wordWidth, _rows * WordHeight);
        var across = WeightOf2Bits((x + width - 1) % width, y) + WeightOf2Bits((x + 1) % width, y);
        var along = WeightOf2Bits(x, (y + height - 1) % height) + WeightOf2Bits(x, (y + 1) % height);
        if ((word & 1) == 0)
            return (across + along + 2) / 4;
        return ((word >> 20 & 1) == 1 ? along + 1 : across + 1) / 2;
    }

    private int Stored(ulong word, int x, int y)
    {
        var place = 2 * (y % 4 * 4 + x % _wordWidth * 4 / _wordWidth);
        var value = (int)(word >> place) & 3;
        // These two pixels have a weight of one bit. Their other bit says from which neighbours the missing weights are taken.
        var isShort = _wordWidth == 8 && (place == 0 || place == 20 && (word & 1) == 1);
        return isShort ? value / 2 * 3 : value;
    }

    private ulong WordAt(int x, int y) => _words[y / WordHeight * _columns + x / _wordWidth];

    private static bool HasMode(ulong word) => (word >> 32 & 1) == 1;

    /// <summary>Words lie in Morton order: the bits of row and column take turns, as long as both have some.</summary>
    private int Place(int column, int row)
    {
        var (place, next) = (0, 1);
        for (var bit = 1; bit < Math.Max(_columns, _rows); bit <<= 1)
        {
            Take(row, _rows);
            Take(column, _columns);

            void Take(int number, int count)
            {
                if (bit >= count)
                    return;
                place |= (number & bit) != 0 ? next : 0;
                next <<= 1;
            }
        }
        return place;
    }

    /// <summary>Opaque colours have no alpha and more bits for the rest. The last bit of the first colour is the word's mode.</summary>
    private static Vector128<int> Color(int color, int blueBits) => (color & 0x8000) != 0
        ? Vector128.Create(color >> 10 & 31, color >> 5 & 31, Widen((color & 31) >> (5 - blueBits), blueBits), 15)
        : Vector128.Create(Widen(color >> 8 & 15, 4), Widen(color >> 4 & 15, 4),
            Widen((color & 15) >> (5 - blueBits), blueBits - 1), color >> 11 & 14);

    /// <summary>Fills 5 bits by repeating the highest.</summary>
    private static int Widen(int value, int bits) => value << (5 - bits) | value >> (2 * bits - 5);
}
