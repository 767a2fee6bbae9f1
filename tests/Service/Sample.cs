/*
 * Supplies fixed data for the service tests: a drama with two episodes, a startup reply around it,
 * a manifest, and a story made of these. Story writes the one asset to disk and pairs the drama
 * and manifest with the chat texts of two languages. Both languages share the same Drama and
 * Manifest objects, so a test that changed the manifest's bytes would change them for both, and
 * for later tests.
 */
using Storvane.Samples.Story;

namespace Storvane.Service.Tests;

/// <summary>A small drama, as records and as a folder that the local service can serve.</summary>
internal static class Sample
{
    public static readonly DramaDetail Drama = new(
        7, "1", 1, "Night tram", "test.tram", "", "", 1, DramaSex.Female,
        [new(70, "e1", "One", "", 1, 0, 3, 7), new(71, "e2", "Two", "", 2, 0, 2, 7)], null);

    /// <summary>
    /// Static fields are initialised from top to bottom, so Drama must stay above this one, or null
    /// would be stored here. The null entries among the values and languages put missing data into
    /// the reply as well.
    /// </summary>
    public static readonly StartupReply Startup = new(
        new(new(1, 2), true, false),
        new([new("u", "i", "p", 1, ["menu", "back"])]),
        new([new("g", 1, [new Dictionary<string, int> { ["a"] = 1 }])], [Drama]),
        Drama,
        new("t", "m", "a", "d", new Dictionary<string, string?> { ["k"] = null }),
        new Dictionary<string, string?> { ["constants_version"] = "3" },
        new("slot", true, true, 5),
        new(30, "ad"),
        [new(1, "t", "x", "i", "tt", "tp", "ak", "ap")],
        [new(1, "English", "4", "en"), null],
        [new(1, AssetGroup.Ruby, "t", "d", "s", "p", 10, 1, false)],
        [new(1, AssetGroup.Ticket, 1, AssetGroup.Ruby, 3, "t", "d")],
        new(1, 2, 3, 1, 5, 6, "e", "u"),
        ["a1"]);

    public static readonly byte[] Manifest = """
        <manifest data="d.bin"><episodes><episode><assets><asset path="d.bin" hash="h1"/></assets></episode></episodes></manifest>
        """u8.ToArray();

    /// <summary>
    /// Each call creates a new temporary folder, so stories don't share files.
    /// </summary>
    public static ServedStory Story()
    {
        var folder = Directory.CreateTempSubdirectory("storvane").FullName;
        // The name must match the path in Manifest.
        File.WriteAllText(Path.Combine(folder, "d.bin"), "drama");
        // Only the first language gets these texts; the second has a single key, so the others are
        // missing there. The braces in LINK are plain characters, as the string isn't
        // interpolated.
        var chat = new Dictionary<string, string>
        {
            ["TOMO_CHAT_1"] = "You are up late as well.",
            ["TOMO_CHAT_2"] = "Mind the steps.",
            ["GATE_CHAT_YES"] = "Come in.",
            ["GATE_CHAT_NO"] = "Then don’t.",
            ["GATE_CHAT_AGAIN"] = "Yes or no?",
            ["CHAT_WORDS_FOR_YES"] = "yes know",
            ["CHAT_WORDS_FOR_NO"] = "no never",
            ["CHAT_WORDS_FOR_AGAIN"] = "perhaps",
            ["LINK"] = "{service}page",
        };
        return new(folder,
        [
            new(new(1, "English", null, "en"), Drama, Manifest, chat),
            new(new(2, "日本語", null, "ja"), Drama, Manifest, new Dictionary<string, string> { ["OK"] = "はい" }),
        ]);
    }
}
