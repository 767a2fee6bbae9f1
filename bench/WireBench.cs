/*
 * Compares two decoders on the same bytes. The reply is encoded once by Codec, both decoders run
 * unmeasured for a second, and then each is timed over the same number of runs. The records carry
 * the attributes of both, so their keys must describe one layout that both can read.
 */
using System.Diagnostics;
using MessagePack;
using Storvane.Service;

namespace Storvane.Bench;

/// <summary>A start-up reply of 1 MB, read by our codec and by the MessagePack package's own compiled formatters.</summary>
public static class WireBench
{
    public static void Run()
    {
        var line = string.Concat(Enumerable.Repeat("A letter for Lantern Hill. ", 11));
        // The line has 297 characters, so the entries' texts run from 0 to 296 of them, plus four
        // Cyrillic letters that take two bytes each in UTF-8.
        var body = Codec.Encode(new Reply(
            [.. Enumerable.Range(0, 500).Select(i => new Episode(i, $"episode{i}", $"Night {i}", line, i, 1, 12, 7))],
            [.. Enumerable.Range(0, 5000).Select(i => new Entry($"TEXT_{i}", line[..(i % line.Length)] + "ночь"))]));
        Console.WriteLine($"{body.Length:N0} bytes");

        // Warms both up until the runtime has optimised them, or the first would look slower.
        for (var start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start).TotalSeconds < 1;)
            _ = (Codec.Decode<Reply>(body), MessagePackSerializer.Deserialize<Reply>(body));

        var ours = Measure.Milliseconds("our codec", () => Codec.Decode<Reply>(body), 300);
        var theirs = Measure.Milliseconds("the package's formatters", () => MessagePackSerializer.Deserialize<Reply>(body), 300);
        // Below 1, our codec is the faster.
        Console.WriteLine($"ours / theirs = {ours / theirs:0.00}");
    }

    [MessagePackObject]
    public sealed record Reply(
        [property: Key("episodes")] IReadOnlyList<Episode?>? Episodes, [property: Key("texts")] IReadOnlyList<Entry?>? Texts);

    [MessagePackObject]
    public sealed record Episode(
        [property: Key("episode_id")] int EpisodeId,
        [property: Key("key")] string? Key,
        [property: Key("title")] string? Title,
        [property: Key("desc")] string? Desc,
        [property: Key("story_id")] int StoryId,
        [property: Key("episode_type")] int EpisodeType,
        [property: Key("chapter_num")] int ChapterNum,
        [property: Key("drama_id")] int DramaId);

    /// <summary>
    /// Goes over the wire as an array, by position, while the other records are maps with named
    /// keys. Changing the numbers changes the format.
    /// </summary>
    [WireArray, MessagePackObject]
    public sealed record Entry([property: Key(0)] string? Key, [property: Key(1)] string? Text);
}
