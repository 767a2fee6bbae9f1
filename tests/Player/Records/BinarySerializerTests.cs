/*
 * Checks how chapters and commands are stored, both by writing objects and reading them back and
 * by reading files put together by hand as hex. Version1 builds the hand-made files: a table of
 * records, a pool of texts and one value, with four-byte counts, low byte first, before the table
 * and the pool. Where a test passes errors.Add, the list tells a reported problem from one that
 * was passed over silently.
 */
using System.Globalization;
using System.IO.Compression;
using Storvane.Player.Commands;
using Xunit;

namespace Storvane.Player.Tests;

public class BinarySerializerTests
{
    [Theory]
    [InlineData(CompressionKind.None, false)]
    [InlineData(CompressionKind.Zlib, true)]
    [InlineData(CompressionKind.Deflate, false)]
    public void AChapterComesBackAsItWas(CompressionKind compression, bool enumsAsStrings)
    {
        var chapter = new Chapter
        {
            id = "chapter",
            states =
            [
                new CommandState
                {
                    commands =
                    [
                        new Text { speaker = "Mio", text = "ありがとう", disableTyping = true, startTime = 1.5f },
                        new Choice { text = "Stay", purchaseID = "Mio", nextID = null },
                        new MoveCameraIDS { targetID = "Mio", easing = Easing.Spring, scale = 0.5f },
                        new SetObjectVars { variables = { ["mood"] = "happy", ["hair"] = "Mio" } },
                        new ShakeCamera { layers = ["front", "back"] },
                        new Rythm { frameColor = { g = 0.25f } },
                        null,
                    ],
                },
            ],
        };

        var errors = new List<string>();
        var file = BinarySerializer.Serialize(chapter, compression, enumsAsStrings);
        var copy = BinarySerializer.Deserialize<Chapter>(file, errors.Add);

        Assert.Empty(errors);
        Assert.Equivalent(chapter, copy, strict: true);
        // Equivalent compares members, not classes, so a command read back as another class with
        // equal members would pass the line above.
        Assert.IsType<MoveCameraIDS>(copy!.states[0].commands[2]);
    }

    [Theory]
    // Null: no classes, no repeated texts, no value.
    [InlineData("23FB0BCB", "00000000 00000000 FF", null, null)]
    // A text that occurs once stands in place, one that occurs twice in the pool.
    [InlineData("AF4B1D3A", "00000000 01000000 0141 FC 03000000 FB00 FA0142 FB00", typeof(string[]), "A B A")]
    // A list of numbers, a dictionary.
    [InlineData("0F36F23C", "00000000 00000000 FC 02000000 F8FBFFFFFF F807000000", typeof(int[]), "-5 7")]
    [InlineData("5643C6E4", "00000000 00000000 FD 01000000 FA0141 FA0142", typeof(Dictionary<string, string>), "[A, B]")]
    public void FilesFollowTheFormatByteForByte(string checksum, string body, Type? type, string? expected)
    {
        object? value = type == null ? null
            : type == typeof(int[]) ? new[] { -5, 7 }
            : type == typeof(string[]) ? new[] { "A", "B", "A" }
            : new Dictionary<string, string> { ["A"] = "B" };

        var file = BinarySerializer.Serialize(value, CompressionKind.None);

        // The header takes 14 bytes: four that mark the format, version, compression, then four
        // each for length and checksum. The body of the second row reads: no records, one pooled
        // text A, a list (FC) of 3 with pool index 0 (FB00), B in place (FA0142) and index 0
        // again.
        Assert.Equal(body.Replace(" ", ""), Convert.ToHexString(file.AsSpan(14)));
        Assert.Equal("544253440200", Convert.ToHexString(file.AsSpan(0, 6)));
        Assert.Equal(file.Length - 14, BitConverter.ToInt32(file, 6));
        Assert.Equal(checksum, Convert.ToHexString(file.AsSpan(10, 4)));
        var read = type == null ? BinarySerializer.Deserialize(file) : Read(type, file);
        Assert.Equal(expected, read == null ? null : string.Join(' ', ((System.Collections.IEnumerable)read).Cast<object>()));

        static object? Read(Type type, byte[] file) =>
            type == typeof(int[]) ? BinarySerializer.Deserialize<int[]>(file)
            : type == typeof(string[]) ? BinarySerializer.Deserialize<string[]>(file)
            : BinarySerializer.Deserialize<Dictionary<string, string>>(file);
    }

    [Theory]
    [InlineData("disableTyping", "F8 FBFFFFFF", false)]
    [InlineData("disableTyping", "F8 02000000", true)]
    [InlineData("startTime", "F8 02000000", 2f)]
    [InlineData("text", "F8 02000000", "kept")]
    [InlineData("speaker", "FF", null)]
    [InlineData("gone", "FC 02000000 F8 02000000 FD 01000000 FF FF", "kept")]
    public void AValueThatDoesNotFitItsMemberIsSkipped(string member, string value, object? expected)
    {
        // One record with two members, no pooled texts, then record 00 with its values in the
        // order of the names. The tested value comes before id, so id is A only if the reader
        // moved past that value by exactly its length, even for the nested list in the last row.
        var file = Version1(
            $"01000000 {Name("Storvane.Player.Commands.UI.Text")} 02 {Name(member)} {Name("id")} 00000000 00 {value} FA0141");

        var text = BinarySerializer.Deserialize<Text>(file, fallback: null)!;
        // Marks a text that was left null: the number 2 is not turned into a text, and a member
        // the class lacks, such as gone, changes nothing.
        text.text ??= "kept";

        Assert.Equal("A", text.id);
        var field = typeof(Text).GetField(member) ?? typeof(Text).GetField("text")!;
        Assert.Equal(expected, field.GetValue(text));
    }

    /// <summary>
    /// The floats are 2.9 and -2.9, so the fraction is cut off toward zero; rounding would give 3.
    /// A choice may be stored as a name, in upper or lower case, or as its number, here 3.
    /// </summary>
    [Theory]
    [InlineData("Storvane.Player.Commands.QTE.Count", "count", "F9 9A993940", 2)]
    [InlineData("Storvane.Player.Commands.QTE.Count", "count", "F9 9A9939C0", -2)]
    [InlineData("Storvane.Player.Commands.Scene2D.ObjectTransition", "type", "FA 04 424C7572", ObjectTransition.Type.Blur)]
    [InlineData("Storvane.Player.Commands.Scene2D.ObjectTransition", "type", "FA 04 626C7572", ObjectTransition.Type.Blur)]
    [InlineData("Storvane.Player.Commands.Scene2D.ObjectTransition", "type", "F8 03000000", ObjectTransition.Type.Blur)]
    public void NumbersAndNamesAreConvertedToTheMembersType(string record, string member, string value, object expected)
    {
        var command = BinarySerializer.Deserialize<Command>(Version1($"01000000 {Name(record)} 01 {Name(member)} 00000000 00 {value}"))!;

        Assert.Equal(expected, command.GetType().GetField(member)!.GetValue(command));
    }

    /// <summary>
    /// The rows fail at successive stages: marker, version, compression, unpacking, record table,
    /// value. The first ends inside a count, yet gives the same reason as a wrong marker. The count
    /// 80000000 is 128, one above the limit.
    /// </summary>
    [Theory]
    [InlineData("54425344 01 0000", "unsupported format")]
    [InlineData("54425345 01 00000000 00000000 FF", "unsupported format")]
    [InlineData("54425344 00 00000000 00000000 FF", "unsupported version 0")]
    [InlineData("54425344 03 00000000 00000000 FF", "unsupported version 3")]
    [InlineData("54425344 02 07 00000000 00000000 FF", "unsupported compression 7")]
    [InlineData("54425344 02 01 00000000 00000000 FFFFFFFF", "unable to decompress data")]
    [InlineData("54425344 01 80000000 00000000 FF", "unimplemented extended types 128 > 127\n")]
    [InlineData("54425344 01 00000000 00000000 FA0141", "Invalid cast: String to Chapter")]
    public void AnUnreadableFileGivesNullAndTheReason(string file, string reason)
    {
        var errors = new List<string>();

        Assert.Null(BinarySerializer.Deserialize<Chapter>(Bytes(file), errors.Add));

        Assert.Equal([reason], errors);
    }

    /// <summary>
    /// The width follows the number of texts, not the highest index: with 256 texts that index is
    /// 255 and would fit in one byte, yet it takes two.
    /// </summary>
    [Theory]
    [InlineData(255, 1)]
    [InlineData(256, 2)]
    [InlineData(65535, 2)]
    [InlineData(65536, 4)]
    public void IndicesIntoALargerPoolTakeMoreBytes(int texts, int width)
    {
        var once = Enumerable.Range(0, texts).Select(i => i.ToString("X5", CultureInfo.InvariantCulture)).ToArray();
        string[] twice = [.. once, .. once];

        var file = BinarySerializer.Serialize(twice, CompressionKind.None);

        // Header, two counts, pooled texts of a length byte and five characters, the list's mark
        // and count, then a mark and an index per entry. For 255 texts: 14 + 8 + 1530 + 5 + 1020 =
        // 2577.
        Assert.Equal(14 + 8 + texts * 6 + 5 + texts * 2 * (1 + width), file.Length);
        Assert.Equal(twice, BinarySerializer.Deserialize<string[]>(file));
    }

    [Fact]
    public void LengthsAndChecksumsMayBeWrong()
    {
        var file = BinarySerializer.Serialize(new Jump { nextID = "there" });
        // Overwrites the length and the checksum, bytes 6 to 13; a reader that began to insist on
        // either would fail here.
        file.AsSpan(6, 8).Fill(0x55);

        Assert.Equal("there", BinarySerializer.Deserialize<Jump>(file)?.nextID);
    }

    [Fact]
    public void NullIsSkippedWhereItIsNotAllowed()
    {
        var errors = new List<string>();
        // The list of three holds 00 FF, a SetObjectVars whose variables is null, then a null,
        // then 01, a HideText without members.
        var file = Version1(
            $"02000000 {Name("Storvane.Player.Commands.Scene2D.SetObjectVars")} 01 {Name("variables")}"
            + $"{Name("Storvane.Player.Commands.UI.HideText")} 00"
            + "00000000 FC 03000000 00 FF FF 01");

        var commands = BinarySerializer.Deserialize<Command[]>(file, errors.Add)!;

        Assert.Empty(errors);
        Assert.Equal([typeof(SetObjectVars), typeof(HideText)], commands.Select(command => command.GetType()));
        Assert.Empty(((SetObjectVars)commands[0]).variables);
    }

    [Fact]
    public void ARefusedNumberLeavesItsPlaceEmpty()
    {
        var errors = new List<string>();
        var file = Version1("00000000 00000000 FC 03000000 F801000000 FA0178 F803000000");

        // Unlike the null command above, a refused entry is reported and keeps its place as 0, so
        // later entries stay at their index.
        Assert.Equal([1, 0, 3], BinarySerializer.Deserialize<int[]>(file, errors.Add)!);
        Assert.Equal(["Invalid cast: String to Int32 in array"], errors);
    }

    [Fact]
    public void OnlyStorableRecordsAreMadeAndWritten()
    {
        var errors = new List<string>();
        // The name is that of a real .NET class, so it must be refused by name; if it were made,
        // its Capacity would be set to 2147483647.
        var file = Version1($"01000000 {Name("System.Text.StringBuilder")} 01 {Name("Capacity")} 00000000 00 F8 FFFFFF7F");

        Assert.Null(BinarySerializer.Deserialize<object>(file, errors.Add));
        Assert.Equal(["type not found: System.Text.StringBuilder"], errors);
        Assert.Throws<NotSupportedException>(() => BinarySerializer.Serialize(new System.Text.StringBuilder()));
        Assert.Throws<NotSupportedException>(() => BinarySerializer.Serialize(new List<long> { 1 }));
    }

    [Fact]
    public void UnknownRecordsCanBeReadAsMaps()
    {
        var file = Version1($"01000000 {Name("Some.Thing")} 01 {Name("size")} 00000000 FC 01000000 00 F8 02000000");

        var list = Assert.IsType<List<object?>>(BinarySerializer.Deserialize(file));

        Assert.Equal(new Dictionary<string, object?> { ["$type"] = "Some.Thing", ["size"] = 2 }, list[0]);
    }

    [Fact]
    public void ASmallFileCannotAskForMuchMemory()
    {
        // A list with too high a count, endlessly nested lists, 100 MB of packed zeros, and millions of empty texts.
        var endless = "00000000 00000000" + string.Concat(Enumerable.Repeat("FC01000000", 100_000)) + "FF";
        // The first count is 2147483647 with one value behind it, so space can't be set aside by
        // the count alone. The last file announces 32505856 empty texts, and its 32 blocks of
        // zeros hold a length byte for each.
        byte[][] files = [Version1("00000000 00000000 FC FFFFFF7F FF"), Version1(endless), Pack("", 100), Pack("00000000 0000F001", 32)];

        Assert.All(files, file =>
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            Assert.Null(BinarySerializer.Deserialize<string[]>(file));
            Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 200 << 20);
        });

        static byte[] Pack(string start, int megabytes)
        {
            using var file = new MemoryStream();
            file.Write(Bytes("54425344 02 02 00000000 00000000"));
            // Must be closed before ToArray, because DeflateStream writes its last bytes when
            // disposed.
            using (var deflate = new DeflateStream(file, CompressionLevel.Optimal))
            {
                deflate.Write(Bytes(start));
                for (var i = 0; i < megabytes; i++)
                    deflate.Write(new byte[(1 << 20) - 1]);
            }
            return file.ToArray();
        }
    }

    /// <summary>
    /// In version 1 the body follows the version byte directly, without compression, length or
    /// checksum.
    /// </summary>
    private static byte[] Version1(string body) => Bytes("54425344 01" + body);

    private static byte[] Bytes(string hex) => Convert.FromHexString(hex.Replace(" ", ""));

    /// <summary>
    /// The length byte counts characters, not UTF-8 bytes, so the text must be ASCII and shorter
    /// than 256.
    /// </summary>
    private static string Name(string text) => $"{text.Length:X2}" + Convert.ToHexString(System.Text.Encoding.UTF8.GetBytes(text));
}
