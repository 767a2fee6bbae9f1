/*
 * Builds one chapter of 100 steps with 50 commands each, writes it packed, unpacked and as JSON,
 * and times reading each form back. The sizes come first, then a single read before any other has
 * warmed the reader up, and only then the repeated measurements. The printed ratio sets the
 * unpacked form against JSON, so that unpacking doesn't count against the binary reader.
 */
using System.Diagnostics;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Storvane.Player;
using Storvane.Player.Commands;

namespace Storvane.Bench;

/// <summary>Reading a chapter of 5,000 commands, beside the platform's JSON reader on the same records.</summary>
internal static class ChapterBench
{
    /// <summary>
    /// Has to name every type that Make returns: the JSON writer throws on a subclass of Command
    /// that isn't registered.
    /// </summary>
    private static readonly Type[] Kinds =
        [typeof(AddObject), typeof(MoveObjectXY), typeof(Text), typeof(SetObjectVars), typeof(WaitInput)];

    public static void Run()
    {
        var chapter = new Chapter { states = [.. Enumerable.Range(0, 100).Select(_ => MakeStep())] };
        var file = BinarySerializer.Serialize(chapter);
        var plain = BinarySerializer.Serialize(chapter, CompressionKind.None);
        var json = JsonSerializer.SerializeToUtf8Bytes(chapter, JsonOptions());
        Console.WriteLine($"{file.Length:N0} bytes, {plain.Length:N0} unpacked, {json.Length:N0} as JSON");

        var watch = Stopwatch.StartNew();
        BinarySerializer.Deserialize<Chapter>(file);
        Console.WriteLine($"the first time: {watch.Elapsed.TotalMilliseconds:0.0} ms");

        Measure.Milliseconds("a chapter", () => BinarySerializer.Deserialize<Chapter>(file));
        var ours = Measure.Milliseconds("a chapter, unpacked", () => BinarySerializer.Deserialize<Chapter>(plain));
        // Made once, outside the measured call, because the options keep the type metadata they
        // gather. New options for each read would measure reflection instead.
        var options = JsonOptions();
        var theirs = Measure.Milliseconds("the same as JSON", () => JsonSerializer.Deserialize<Chapter>(json, options));
        Console.WriteLine($"ours / JSON = {ours / theirs:0.00}");
        Measure.Milliseconds("writing it", () => BinarySerializer.Serialize(chapter));
    }

    private static CommandState MakeStep() => new() { commands = [.. Enumerable.Range(0, 50).Select(Make)] };

    /// <summary>
    /// For i from 0 to 49 each kind comes ten times; 7 % 5 = 2 gives a Text about the 7th tram.
    /// Every step holds the same 50 commands, so the chapter packs unusually well.
    /// </summary>
    private static Command Make(int i) => (i % 5) switch
    {
        0 => new AddObject { objectID = $"object{i}", descriptionID = $"description{i}", startTime = i },
        1 => new MoveObjectXY { objectID = $"object{i}", x = i, y = 2 * i, time = 0.5f, easing = Easing.EaseOutQuad },
        2 => new Text { speaker = "Mio", text = $"The rain had stopped by the time the {i}th tram came." },
        3 => new SetObjectVars { objectID = $"object{i}", variables = { ["face"] = "smile", ["arms"] = "crossed" } },
        _ => new WaitInput { nextID = $"next{i}" },
    };

    private static JsonSerializerOptions JsonOptions() => new()
    {
        IncludeFields = true,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver
        {
            Modifiers =
            {
                type =>
                {
                    // The resolver calls this for each type it describes, but only the base class
                    // needs the list of subclasses. The kind's name goes into the JSON and tells
                    // the reader which class to create.
                    if (type.Type != typeof(Command))
                        return;
                    type.PolymorphismOptions = new JsonPolymorphismOptions();
                    foreach (var kind in Kinds)
                        type.PolymorphismOptions.DerivedTypes.Add(new JsonDerivedType(kind, kind.Name));
                },
            },
        },
    };
}
