using System.Buffers.Binary;
using System.Numerics;

namespace Storvane.Player;

/// <summary>
/// ETC1 and ETC2: a colour for each half of the block, made lighter or darker for each pixel. The second colour may be stored as its
/// difference from the first; where that leaves the range, ETC2 has other kinds of blocks. Pixels are counted down the columns.
/// </summary>
internal readonly struct EtcBlock
{
    public static readonly BlockLayout Rgb = new(8, (block, pixels) => new EtcBlock(block).ReadColors(pixels, mayBeClear: false));

    /// <summary>Each pixel is opaque or clear.</summary>
    public static readonly BlockLayout RgbOrClear = new(8, (block, pixels) => new EtcBlock(block).ReadColors(pixels, mayBeClear: true));

    public static readonly BlockLayout Rgba = new(16, (block, pixels) =>
    {
        new EtcBlock(block[8..]).ReadColors(pixels, mayBeClear: false);
        new EtcBlock(block).ReadAlpha(pixels);
    });

    /// <summary>How much lighter or darker than its half's colour a pixel can be.</summary>
    private static readonly (int Little, int Much)[] Steps =
        [(2, 8), (5, 17), (9, 29), (13, 42), (18, 60), (24, 80), (33, 106), (47, 183)];

    private static readonly int[] Distances = [3, 6, 11, 16, 23, 32, 41, 64];

    private static readonly sbyte[][] AlphaSteps =
    [
        [-3, -6, -9, -15, 2, 5, 8, 14], [-3, -7, -10, -13, 2, 6, 9, 12], [-2, -5, -8, -13, 1, 4, 7, 12], [-2, -4, -6, -13, 1, 3, 5, 12],
        [-3, -6, -8, -12, 2, 5, 7, 11], [-3, -7, -9, -11, 2, 6, 8, 10], [-4, -7, -8, -11, 3, 6, 7, 10], [-3, -5, -8, -11, 2, 4, 7, 10],
        [-2, -6, -8, -10, 1, 5, 7, 9], [-2, -5, -8, -10, 1, 4, 7, 9], [-2, -4, -8, -10, 1, 3, 7, 9], [-2, -5, -7, -10, 1, 4, 6, 9],
        [-3, -4, -7, -10, 2, 3, 6, 9], [-1, -2, -3, -10, 0, 1, 2, 9], [-4, -6, -8, -9, 3, 5, 7, 8], [-3, -5, -7, -9, 2, 4, 6, 8],
    ];

    private readonly ulong _bits;

    private EtcBlock(ReadOnlySpan<byte> source) => _bits = BinaryPrimitives.ReadUInt64BigEndian(source);

    private void ReadColors(Span<byte> pixels, bool mayBeClear)
    {
        var flag = Bits(33, 1) == 1;
        var hasClear = mayBeClear && !flag;
        // Four for each half.
        Span<Vector3> colors = stackalloc Vector3[8];
        if (!mayBeClear && !flag)
            Shade(colors, Color(Bits(60, 4), Bits(52, 4), Bits(44, 4), 4), Color(Bits(56, 4), Bits(48, 4), Bits(40, 4), 4), hasClear);
        else
        {
            var (red, green, blue) = (Bits(59, 5), Bits(51, 5), Bits(43, 5));
            var (red2, green2, blue2) = (red + Difference(56), green + Difference(48), blue + Difference(40));
            if (red2 is < 0 or > 31)
                MixOneAndThree(colors);
            else if (green2 is < 0 or > 31)
                MixTwoAndTwo(colors);
            else if (blue2 is < 0 or > 31)
            {
                ReadPlane(pixels);
                return;
            }
            else
                Shade(colors, Color(red, green, blue, 5), Color(red2, green2, blue2, 5), hasClear);
        }

        var oneAboveTheOther = Bits(32, 1) == 1;
        for (var i = 0; i < 16; i++)
        {
            var (x, y) = (i / 4, i % 4);
            var choice = Bits(16 + i, 1) << 1 | Bits(i, 1);
            if (hasClear && choice == 2)
                Pixel(pixels, x, y).Clear();
            else
                Write(colors[(oneAboveTheOther ? y : x) / 2 * 4 + choice], Pixel(pixels, x, y));
        }
    }

    private void Shade(Span<Vector3> colors, Vector3 first, Vector3 second, bool hasClear)
    {
        for (var half = 0; half < 2; half++)
        {
            var color = half == 0 ? first : second;
            var (little, much) = Steps[Bits(37 - 3 * half, 3)];
            var (some, more) = (new Vector3(hasClear ? 0 : little), new Vector3(much));
            Set(colors[(half * 4)..], color + some, color + more, color - some, color - more);
        }
    }

    /// <summary>"T" mode: for both halves one colour as it is, and three shades of another.</summary>
    private void MixOneAndThree(Span<Vector3> colors)
    {
        var one = Color(Bits(59, 2) << 2 | Bits(56, 2), Bits(52, 4), Bits(48, 4), 4);
        var other = Color(Bits(44, 4), Bits(40, 4), Bits(36, 4), 4);
        var distance = new Vector3(Distances[Bits(34, 2) << 1 | Bits(32, 1)]);
        Set(colors, one, other + distance, other, other - distance);
        colors[..4].CopyTo(colors[4..]);
    }

    /// <summary>"H" mode: for both halves two shades of each of two colours.</summary>
    private void MixTwoAndTwo(Span<Vector3> colors)
    {
        var (red, green, blue) = (Bits(59, 4), Bits(56, 3) << 1 | Bits(52, 1), Bits(51, 1) << 3 | Bits(47, 3));
        // The distance has one bit more than is stored: the order of the two colours.
        var order = (red << 8 | green << 4 | blue) >= Bits(35, 12) ? 1 : 0;
        var distance = new Vector3(Distances[Bits(34, 1) << 2 | Bits(32, 1) << 1 | order]);
        var (one, other) = (Color(red, green, blue, 4), Color(Bits(43, 4), Bits(39, 4), Bits(35, 4), 4));
        Set(colors, one + distance, one - distance, other + distance, other - distance);
        colors[..4].CopyTo(colors[4..]);
    }

    /// <summary>Planar mode: colours that change evenly from the first pixel to the right and downwards.</summary>
    private void ReadPlane(Span<byte> pixels)
    {
        var origin = new Vector3(
            Widen(Bits(57, 6), 6), Widen(Bits(56, 1) << 6 | Bits(49, 6), 7), Widen(Bits(48, 1) << 5 | Bits(43, 2) << 3 | Bits(39, 3), 6));
        var right = new Vector3(Widen(Bits(34, 5) << 1 | Bits(32, 1), 6), Widen(Bits(25, 7), 7), Widen(Bits(19, 6), 6));
        var down = new Vector3(Widen(Bits(13, 6), 6), Widen(Bits(6, 7), 7), Widen(Bits(0, 6), 6));
        for (var y = 0; y < 4; y++)
            for (var x = 0; x < 4; x++)
                Write((x * (right - origin) + y * (down - origin) + 4 * origin + new Vector3(2)) / 4, Pixel(pixels, x, y));
    }

    private void ReadAlpha(Span<byte> pixels)
    {
        var (start, factor, steps) = (Bits(56, 8), Bits(52, 4), AlphaSteps[Bits(48, 4)]);
        for (var i = 0; i < 16; i++)
            Pixel(pixels, i / 4, i % 4)[3] = (byte)Math.Clamp(start + factor * steps[Bits(45 - 3 * i, 3)], 0, 255);
    }

    private int Bits(int lowest, int count) => (int)(_bits >> lowest) & ((1 << count) - 1);

    /// <summary>A signed number of 3 bits.</summary>
    private int Difference(int lowest) => (Bits(lowest, 3) ^ 4) - 4;

    private static Vector3 Color(int red, int green, int blue, int bits) => new(Widen(red, bits), Widen(green, bits), Widen(blue, bits));

    /// <summary>Fills 8 bits by repeating the highest.</summary>
    private static int Widen(int value, int bits) => value << (8 - bits) | value >> (2 * bits - 8);

    private static void Set(Span<Vector3> colors, Vector3 a, Vector3 b, Vector3 c, Vector3 d) =>
        (colors[0], colors[1], colors[2], colors[3]) = (a, b, c, d);

    private static Span<byte> Pixel(Span<byte> pixels, int x, int y) => pixels.Slice((y * 4 + x) * 4, 4);

    private static void Write(Vector3 color, Span<byte> pixel)
    {
        color = Vector3.Clamp(color, Vector3.Zero, new Vector3(255));
        (pixel[0], pixel[1], pixel[2], pixel[3]) = ((byte)color.X, (byte)color.Y, (byte)color.Z, 255);
    }
}
