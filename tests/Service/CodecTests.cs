/*
 * Pins down the MessagePack form that Codec gives to values and what it accepts when it reads them
 * back. Two tables drive the encoding tests, one with exact bytes and one with JSON text made by
 * JsonText.Render. The other tests mostly hand bytes written as hex to Codec.Decode or
 * DecodeRequest and compare the value, or the message of the InvalidDataException. Two helpers
 * serve them: Bytes turns hex into an array, and the private Decode closes the generic method over
 * a type known only at run time. The last tests set limits on nesting and memory and try damaged
 * input.
 */
using System.Reflection;
using Xunit;

namespace Storvane.Service.Tests;

public class CodecTests
{
    /// <summary>
    /// Pairs a value with its exact bytes. Many rows sit where an integer changes its form: 127
    /// takes one byte while 128 becomes CC 80, and -32 takes one byte while -33 becomes D0 DF. The
    /// value decides the width and not the declared type, so 300 is CD 01 2C both inside a record
    /// and alone as a long.
    /// </summary>
    public static TheoryData<object, string> Examples => new()
    {
        { new CurrencyAmounts(3, 250), "82 A6 74 69 63 6B 65 74 03 A4 72 75 62 79 CC FA" },
        { new CurrencyAmounts(127, 0), "82 A6 74 69 63 6B 65 74 7F A4 72 75 62 79 00" },
        { new CurrencyAmounts(-33, 65536), "82 A6 74 69 63 6B 65 74 D0 DF A4 72 75 62 79 CE 00 01 00 00" },
        { new ChapterEndResult(null), "81 A5 62 6F 6E 75 73 C0" },
        {
            new MinigameStatus("x", true, false, 0),
            "84 A4 67 61 6D 65 A1 78 A5 62 61 64 67 65 C3 AC 69 73 5F 61 76 61 69 6C 61 62 6C 65 C2 " +
            "AC 61 76 61 69 6C 61 62 6C 65 5F 61 74 00"
        },
        {
            new Notice("Hi", null, null, null, null),
            "85 A5 74 69 74 6C 65 A2 48 69 A7 6D 65 73 73 61 67 65 C0 AB 61 63 74 69 6F 6E 5F 74 65 78 74 C0 " +
            "A8 64 65 65 70 6C 69 6E 6B C0 A8 72 65 66 65 72 72 65 72 C0"
        },
        {
            new EpisodeInfo(300, "e1", null, "", 7, -1, 12, 200),
            "88 AA 65 70 69 73 6F 64 65 5F 69 64 CD 01 2C A3 6B 65 79 A2 65 31 A5 74 69 74 6C 65 C0 A4 64 65 73 63 A0 " +
            "A8 73 74 6F 72 79 5F 69 64 07 AC 65 70 69 73 6F 64 65 5F 74 79 70 65 FF AB 63 68 61 70 74 65 72 5F 6E 75 6D 0C " +
            "A8 64 72 61 6D 61 5F 69 64 CC C8"
        },
        {
            new StoreProduct(101, AssetGroup.Ticket, "A", "B", "p1", null, 300, 30, true),
            "99 65 03 A1 41 A1 42 A2 70 31 C0 CD 01 2C 1E C3"
        },
        { new LocalProduct(7, "k1", 0, 12, 3, 45, 30, 0, 1), "99 07 A2 6B 31 00 0C 03 2D 1E 00 01" },
        { new PackageUrlReply(new PackageUrl("u")), "81 A6 30 31 30 30 30 33 81 A3 75 72 6C A1 75" },
        { new EmptyReply(), "80" },
        { new PurchaseCompleteResponse(), "90" },
        { new EpisodeRef(), "90" },
        { 300L, "CD 01 2C" },
        { long.MinValue, "D3 80 00 00 00 00 00 00 00" },
        { ulong.MaxValue, "CF FF FF FF FF FF FF FF FF" },
        { (byte)128, "CC 80" },
        { (sbyte)-33, "D0 DF" },
        { (short)-32, "E0" },
        { 1f, "CA 3F 80 00 00" },
        { 0.5, "CB 3F E0 00 00 00 00 00 00" },
        { new byte[] { 1, 2 }, "C4 02 01 02" },
        { DateTime.UnixEpoch, "D6 FF 00 00 00 00" },
        { DateTime.UnixEpoch.AddMilliseconds(1), "D7 FF 00 3D 09 00 00 00 00 00" },
        { DateTime.UnixEpoch.AddTicks(-1), "C7 0C FF 3B 9A C9 9C FF FF FF FF FF FF FF FF" },
    };

    [Theory]
    [MemberData(nameof(Examples))]
    public void RecordsHaveOneFormOnTheWire(object record, string hex)
    {
        // Compared byte for byte, so a longer form of a number would fail here even though the
        // reader takes such forms.
        Assert.Equal(Bytes(hex), Codec.Encode(record));
        // The value arrives as object, so its run-time type has to choose the type argument. The
        // comparison relies on records being equal when their members are; xUnit compares the byte
        // array element by element.
        Assert.Equal(record, Decode(record.GetType(), Bytes(hex)));
    }

    /// <summary>
    /// Keys come from the names of members. The local service uses the same records, so only this table notices a renamed member.
    /// </summary>
    public static TheoryData<object, string> Keys => new()
    {
        { new AccountInfo(null, true, false), """{"bonus":null,"isNewUser":true,"isPayingUser":false}""" },
        {
            new UserStatus(1, 2, 3, 4, 5, 6, "e", "i"),
            """{"point":1,"ticket":2,"ruby":3,"lang":4,"free_ticket_time_stamp":5,"video_bonus_time_stamp":6""" +
            ""","email":"e","identifier":"i"}"""
        },
        {
            new DramaDetail(1, "v", 2, "t", "p", "c", "d", 3, DramaSex.Male, [], [new(4, "u", "h", "k", "v", 5)]),
            """{"drama_id":1,"version":"v","serial":2,"title":"t","package_name":"p","comment":"c","desc":"d","drama_type_id":3,"sex":2""" +
            ""","episode_list":[],"manifest_list":[{"drama_id":4,"url":"u","hash":"h","key":"k","version":"v","serial":5}]}"""
        },
        {
            new DramaSearchReply([new(12, "t", null, 1, "p")]),
            """{"020005":[{"drama_id":12,"title":"t","comment":null,"new_flg":1,"package_name":"p"}]}"""
        },
        {
            new DramaCatalogue([new("n", 1, [])], []),
            """{"drama_group":[{"name":"n","type":1,"banner_list":[]}],"dmd_list":[]}"""
        },
        {
            new PromotedDramaList([new("u", "i", "p", 1, ["menu"])]),
            """{"dramas":[{"url":"u","image":"i","package_name":"p","weight":1,"at":["menu"]}]}"""
        },
        {
            new Trigger(1, "a", "b", null, "d", "e", "f", "g"),
            """{"id":1,"title_key":"a","text_key":"b","image_url":null""" +
            ""","trigger_type":"d","trigger_param":"e","action_key":"f","action_param":"g"}"""
        },
        { new AdBonusInfo(1, "d"), """{"bonus":1,"deeplink":"d"}""" },
        { new ResourceListEntry("u", "x", "h", "k", 5), """["u","x","h","k",5]""" },
        { new LanguageInfo(1, "t", "v", "i"), """{"id":1,"title":"t","version":"v","iso":"i"}""" },
        { new I18NBundle(1, "2", [new("k", "t"), null]), """{"language_id":1,"version":"2","i18n":[["k","t"],null]}""" },
        {
            new SaveRecord(1, 2, 3, 4, 5, 6, 7, 8, "l", 9, "v", "d"),
            """{"drama_id":1,"episode_id":2,"story_id":3,"language_id":4,"chapter_id":5,"command_id":6,"save_slot":7,"point":8""" +
            ""","last_played_at":"l","serial":9,"version":"v","data":"d"}"""
        },
        { new DramaNickname(1, "n", "v"), """{"drama_id":1,"nickname":"n","version":"v"}""" },
        { new DailyRubyState(true, 1, 2, 3), """{"available":true,"ruby":1,"day":2,"next_ts":3}""" },
        {
            new MinigameResult(1, 2, 3, "n", true, 4),
            """{"point":1,"prize":2,"ad":3,"adnetwork":"n","is_available":true,"available_at":4}"""
        },
        { new MinigameAdBonusResult(1), """{"point":1}""" },
        {
            new ExchangeEntry(1, AssetGroup.Ruby, 2, (AssetGroup)200, 3, null, null),
            """{"asset_id":1,"asset_group_id":2,"asset_num":2,"ex_asset_group_id":200,"ex_asset_num":3,"title":null,"desc":null}"""
        },
        {
            new AIChatMessage("c", "m", "e", true, false),
            """{"conversation_id":"c","message":"m","emotion":"e","yesNo":true,"finished":false}"""
        },
    };

    /// <summary>
    /// Rendering goes through JsonText and not through Decode, since an encoder and a decoder that
    /// share a wrong key would agree with each other. The order of members counts too. A record
    /// written as an array, such as ResourceListEntry, shows no keys, so its row pins the order of
    /// the values instead.
    /// </summary>
    [Theory]
    [MemberData(nameof(Keys))]
    public void MembersTravelUnderTheServicesKeys(object record, string json) => Assert.Equal(json, JsonText.Render(Codec.Encode(record)));

    /// <summary>
    /// A key that is absent leaves its member at 0: in the second row ruby comes as 5 and then 6,
    /// ticket not at all, and the result is 0 and 6. Fractions are cut off toward zero, so about
    /// -2.9 is read as -2 and not as -3.
    /// </summary>
    [Theory]
    [InlineData("82 A4 72 75 62 79 05 A6 74 69 63 6B 65 74 01", 1, 5)] // any order
    [InlineData("83 A4 72 75 62 79 05 A4 72 75 62 79 06 C0 01", 0, 6)] // the last value of a key, a nil key
    [InlineData("82 A4 52 75 62 79 05 A1 78 81 01 92 C4 01 FF C7 01 05 FF", 0, 0)] // unknown keys with nested values
    [InlineData("82 A6 74 69 63 6B 65 74 CA C0 39 99 9A A4 72 75 62 79 CB 40 07 33 33 33 33 33 33", -2, 2)] // floats
    [InlineData("DE 00 01 A4 72 75 62 79 D1 FF 00", 0, -256)] // a longer header than needed
    [InlineData("90", 0, 0)] // an empty array for an empty map
    [InlineData("80 C1 C1", 0, 0)] // rubbish behind the value
    public void ReadsWhatTheServiceMayWrite(string hex, int ticket, int ruby) =>
        Assert.Equal(new CurrencyAmounts(ticket, ruby), Codec.Decode<CurrencyAmounts>(Bytes(hex)));

    /// <summary>
    /// The type asked for decides which forms fit. A double takes a 32-bit float, but a float
    /// refuses a 64-bit one. A short accepts the unsigned 16-bit form and then refuses 32768 by its
    /// value, while sbyte refuses the unsigned 8-bit form outright, even for a 5 that would fit.
    /// </summary>
    [Theory]
    [InlineData(typeof(double), "CA 3E 80 00 00", 0.25)]
    [InlineData(typeof(float), "CF 80 00 00 00 00 00 00 00", 9.223372E18f)]
    [InlineData(typeof(long), "CE 80 00 00 00", 2147483648L)]
    [InlineData(typeof(short), "CD 80 00", "number is too large: 32768")]
    [InlineData(typeof(sbyte), "CC 05", "code is invalid. code:204 format:uint 8")]
    [InlineData(typeof(ushort), "D0 05", "code is invalid. code:208 format:int 8")]
    [InlineData(typeof(float), "CB 40 07 33 33 33 33 33 33", "code is invalid. code:203 format:float 64")]
    [InlineData(typeof(byte[]), "A1 61", "code is invalid. code:161 format:fixstr")]
    [InlineData(typeof(DateTime), "D6 05 00 00 00 00", "typeCode is invalid. typeCode:5")]
    [InlineData(typeof(DateTime), "C7 04 FF 00 00 00 00", "typeCode is invalid. typeCode:-1")]
    [InlineData(typeof(DateTime), "C7 0C FF 00 00 00 00 7F FF FF FF FF FF FF FF", "time is out of range: 9223372036854775807 s and 0 ns")]
    public void ValuesAreOnlyReadFromFormsThatFit(Type type, string hex, object expected)
    {
        // Holds either the value or the message of the refusal, so one table can expect both.
        object? read;
        try
        {
            read = Decode(type, Bytes(hex));
        }
        catch (InvalidDataException refused)
        {
            // InvalidDataException is the one kind of refusal that counts. Another exception, such
            // as an overflow in a conversion, leaves the try block and fails the test.
            read = refused.Message;
        }
        Assert.Equal(expected, read);
    }

    [Fact]
    public void ArraysMayBeShorterOrLongerThanTheRecord()
    {
        // One element for two members: the second member stays null.
        Assert.Equal(new I18NEntry("k", null), Codec.Decode<I18NEntry>(Bytes("91 A1 6B")));
        // The third element has no member to go to and is skipped whole, with the two numbers
        // nested in it.
        Assert.Equal(new I18NEntry("k", "t"), Codec.Decode<I18NEntry>(Bytes("93 A1 6B A1 74 92 01 02")));
        Assert.Null(Codec.Decode<I18NEntry>(Bytes("C0")));
        // EpisodeRef writes an empty array even with three members set, and the next line shows
        // that it also ignores what an array offers, whatever the kinds of the elements.
        Assert.Equal("90", Convert.ToHexString(Codec.Encode(new EpisodeRef { DramaId = 7, EpisodeId = 3, Value = 1 })));
        Assert.Equal(new EpisodeRef(), Codec.Decode<EpisodeRef>(Bytes("93 01 A1 78 80")));
        // A filled array stands here in place of the reply's map. It has no keys to match, so the
        // reply comes out with null, whereas CurrencyAmounts refuses a filled array.
        Assert.Equal(new DramaSearchReply(null), Codec.Decode<DramaSearchReply>(Bytes("91 81 A5 74 69 74 6C 65 A1 78")));
    }

    /// <summary>
    /// The same bytes are read twice, first freely and then after the pattern in kind. In the
    /// second row the key c holds a map that free reading refuses, but the pattern doesn't know c
    /// and skips it. In the last row the 7 passes freely and is refused by the pattern, where a is
    /// text.
    /// </summary>
    [Theory]
    [InlineData(
        "92 82 A2 69 64 A1 39 A1 61 A1 78 C0",
        """[{"id":"9","a":"x"},null]""", """[{"id":"020002","drama_id":0,"a":"x","b":null},null,null]""")]
    [InlineData(
        "94 82 A1 63 81 01 02 A1 62 91 A1 79 C0 80 81 01 02",
        null, """[{"id":"020002","drama_id":0,"a":null,"b":["y"]},null,{"id":"050001"}]""")]
    [InlineData("90", "[]", "[null,null,null]")]
    [InlineData("C0", "null", "null")]
    [InlineData("91 81 A2 69 64 07", null, null)]
    [InlineData("91 81 A1 61 07", """[{"id":"","a":7}]""", null)]
    public void RequestsAreReadAsTheyComeOrAsTheirKind(string hex, string? asTheyCome, string? asTheirKind)
    {
        // The values in this pattern only show types and don't reach the result: a missing
        // drama_id is read as 0 and not as 12. Codes and length do come from it, so the id 9 turns
        // into 020002 and a shorter request is filled up with null to three entries.
        Call?[] kind = [new(ApiCodes.Resources) { ["drama_id"] = 12, ["a"] = "", ["b"] = new[] { "" } }, null, new(ApiCodes.UserStatus)];

        Assert.Equal(asTheyCome, Read(null));
        Assert.Equal(asTheirKind, Read(kind));

        // Returns a null reference for a refusal. A request that was read as null gives the text
        // "null" instead, so the two can't be confused in the table.
        string? Read(Call?[]? like)
        {
            try
            {
                return JsonText.Render(Codec.Encode(Codec.DecodeRequest(Bytes(hex), like)));
            }
            catch (InvalidDataException)
            {
                return null;
            }
        }
    }

    /// <summary>
    /// The message names the code at the place that doesn't fit. A uint 64 is refused although its
    /// value is 1, and 2147483648 is one more than an int can hold. A header that announces
    /// 2147483647 entries with nothing behind it counts as a cut body.
    /// </summary>
    [Theory]
    [InlineData("81 A4 72 75 62 79 C0", "code is invalid. code:192 format:nil")]
    [InlineData("81 A4 72 75 62 79 CF 00 00 00 00 00 00 00 01", "code is invalid. code:207 format:uint 64")]
    [InlineData("81 A4 72 75 62 79 CE 80 00 00 00", "number is too large: 2147483648")]
    [InlineData("81 07 01", "code is invalid. code:7 format:positive fixint")]
    [InlineData("91 01", "code is invalid. code:145 format:fixarray")]
    [InlineData("81 A1 78 C1", "code is invalid. code:193 format:(never used)")]
    [InlineData("81 A4 72 75 62 79 CD 01", "body ends inside a value")]
    [InlineData("DF 7F FF FF FF", "body ends inside a value")]
    [InlineData("", "body ends inside a value")]
    public void OtherFormsAreRefusedWithAReason(string hex, string message) =>
        Assert.Equal(message, Assert.Throws<InvalidDataException>(() => Codec.Decode<CurrencyAmounts>(Bytes(hex))).Message);

    [Fact]
    public void RefusesRepeatedKeysInDictionariesAndWrongFlags()
    {
        // The same key comes twice in the map inside a member. There it is refused, while a
        // repeated key of the record itself takes the last value.
        Assert.Throws<InvalidDataException>(() => Codec.Decode<Notice>(Bytes("81 A8 72 65 66 65 72 72 65 72 82 A1 61 C0 A1 61 C0")));
        // A flag must be written as a boolean; the number 1 isn't taken for true.
        var wrongFlag = Assert.Throws<InvalidDataException>(() => Codec.Decode<MinigameStatus>(Bytes("81 A5 62 61 64 67 65 01")));
        Assert.Equal("code is invalid.", wrongFlag.Message);
    }

    [Fact]
    public void DeepNestingIsRefusedBeforeTheStackEnds()
    {
        // The arrays hang under an unknown key, so the depth is met while a value is being
        // skipped. Without a limit a recursive reader would need a million nested calls, and a
        // stack overflow ends the whole test process instead of throwing something that can be
        // caught.
        byte[] body = [0x81, 0xA1, 0x78, .. Enumerable.Repeat((byte)0x91, 1_000_000), 0xC0];
        Assert.Throws<InvalidDataException>(() => Codec.Decode<CurrencyAmounts>(body));
    }

    [Fact]
    public void ShortBodiesCantFillTheMemory()
    {
        // Each of these bytes is an empty map and asks for a record object of its own, so the
        // memory needed could grow to many times the 16 MB of the body. The list header below
        // announces exactly these 16,000,000 entries.
        var emptyRecords = Enumerable.Repeat((byte)0x80, 16_000_000);
        byte[] body = [0x81, 0xA6, .. "020004"u8, 0x81, 0xA8, .. "dmd_list"u8, 0xDD, 0x00, 0xF4, 0x24, 0x00, .. emptyRecords];
        // Counts all allocations of this thread, including those already collected, so it only
        // measures work that Decode does on the calling thread. The body is built before this
        // reading and doesn't count toward the limit.
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Throws<InvalidDataException>(() => Codec.Decode<StartupReply>(body));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 100_000_000);
    }

    [Fact]
    public void DamagedRepliesEndInAValueOrAMessage()
    {
        var reply = Codec.Encode(Sample.Startup);
        // The fixed seed repeats the same damage in each run, so a failing round can be found
        // again.
        var random = new Random(20);
        for (var round = 0; round < 20_000; round++)
        {
            // The upper bound of Next is exclusive, so the cut keeps between one byte and the
            // whole reply. One to five bytes are then overwritten, possibly with their old value,
            // so a round may also leave the reply intact.
            var damaged = reply[..random.Next(1, reply.Length + 1)];
            for (var hits = random.Next(1, 6); hits > 0; hits--)
                damaged[random.Next(damaged.Length)] = (byte)random.Next(256);

            var before = GC.GetAllocatedBytesForCurrentThread();
            try
            {
                Codec.Decode<StartupReply>(damaged);
            }
            catch (InvalidDataException)
            {
            }
            // The limit for a single round catches a damaged length that is used to reserve memory
            // before the data is known to be there.
            Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1_000_000);
        }
    }

    /// <summary>
    /// Without DoNotWrapExceptions a failure would arrive inside a TargetInvocationException, and
    /// the tests that wait for InvalidDataException would miss it. The search by name alone needs
    /// Decode to be the only public method of that name; an overload would make GetMethod throw.
    /// </summary>
    private static object? Decode(Type type, byte[] body) => typeof(Codec).GetMethod(nameof(Codec.Decode))!.MakeGenericMethod(type)
        .Invoke(null, BindingFlags.DoNotWrapExceptions, null, [body], null);

    /// <summary>
    /// FromHexString accepts no spaces, so the gaps that make the tables readable are removed
    /// first.
    /// </summary>
    private static byte[] Bytes(string hex) => Convert.FromHexString(hex.Replace(" ", ""));
}
