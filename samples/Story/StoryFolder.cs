using System.Security.Cryptography;
using System.Xml.Linq;
using SkiaSharp;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>
/// The story as the player reads it: files in a folder, made from the script and by the code that draws and sounds.
/// Pictures and sounds are made once and kept until that code changes; the script is read anew each time.
/// </summary>
internal sealed class StoryFolder(string folder, string scripts)
{
    private static readonly string[] ChapterNames = ["1-rain", "2-embers", "3-petals"];
    private static readonly string[] OnTheLetter = ["Lantern Hill,\nbefore dawn", "Фонарный холм,\nдо рассвета", "ランタンの丘へ\n夜明け前に"];

    private int _done;

    public string Path { get; } = folder;

    /// <summary>How much has been made, from 0 to 1.</summary>
    public float Progress => _done / (float)Makers.Count;

    private static IReadOnlyDictionary<string, Func<byte[]>> Makers { get; } = AllMakers();

    /// <summary>Makes what is missing. Heavy work: call it beside the main thread.</summary>
    public void Make()
    {
        var stamp = System.IO.Path.Combine(Path, "made-by");
        var code = typeof(StoryFolder).Module.ModuleVersionId.ToString();
        var isCurrent = File.Exists(stamp) && File.ReadAllText(stamp) == code;
        WriteScripts();
        if (isCurrent && Makers.Keys.All(name => File.Exists(System.IO.Path.Combine(Path, name))))
        {
            _done = Makers.Count;
            return;
        }

        Parallel.Invoke(
            () => StoryEffect.WriteAll(System.IO.Path.Combine(Path, "effects")),
            () => People.WriteAll(Path),
            () => Parallel.ForEach(Makers, maker =>
            {
                SafeFile.Write(System.IO.Path.Combine(Path, maker.Key), maker.Value());
                Interlocked.Increment(ref _done);
            }));
        WriteManifest();
        File.WriteAllText(stamp, code);
    }

    /// <summary>The drama in one of its languages.</summary>
    public DramaData Drama(int language) => BinarySerializer.Deserialize<DramaData>(File.ReadAllBytes(System.IO.Path.Combine(Path, DramaFile(language))))
        ?? throw new InvalidDataException("The story was not written as it should be.");

    private static string DramaFile(int language) => $"{Languages.All[language].Iso}/drama.dat";

    private void WriteScripts()
    {
        for (var language = 0; language < Languages.All.Length; language++)
        {
            var iso = Languages.All[language].Iso!;
            Write($"{iso}/scene.dat", Places.Describe(OnTheLetter[language]));
            foreach (var name in ChapterNames)
                Write($"{iso}/{name}.dat", ScriptReader.Read(name, File.ReadAllText(System.IO.Path.Combine(scripts, name + ".story")), language));
            Write(DramaFile(language), new DramaData
            {
                id = "lantern-hill",
                package = "lantern-hill",
                lang = iso,
                defaultPlayerName = new[] { "Traveller", "Странник", "旅の人" }[language],
                episodes =
                [
                    new DramaData.Episode
                    {
                        id = "1",
                        name = new[] { "A Letter for Lantern Hill", "Письмо на Фонарный холм", "ランタンの丘への手紙" }[language],
                        thumbnail = "pictures/festival.png",
                        chapters =
                        [
                            .. ChapterNames.Select(name => new DramaData.Chapter
                            {
                                id = name, path = $"{iso}/{name}.dat", modules = new Dictionary<string, string> { ["Scene2D"] = $"{iso}/scene.dat" }
                            })
                        ]
                    }
                ]
            });
        }
    }

    /// <summary>What the application would download: for now everything belongs to the one episode.</summary>
    private void WriteManifest() => new XElement("manifest", new XAttribute("data", DramaFile(0)),
        new XElement("episodes", new XElement("episode", new XElement("assets", Makers.Keys.Select(name =>
            new XElement("asset", new XAttribute("path", name), new XAttribute("hash", Hash(name)))))))).Save(System.IO.Path.Combine(Path, "manifest.xml"));

    private string Hash(string name) => Convert.ToHexStringLower(MD5.HashData(File.ReadAllBytes(System.IO.Path.Combine(Path, name))));

    private void Write(string name, object record) => SafeFile.Write(System.IO.Path.Combine(Path, name), BinarySerializer.Serialize(record));

    private static Dictionary<string, Func<byte[]>> AllMakers()
    {
        var makers = new Dictionary<string, Func<byte[]>>
        {
            ["music/last-tram.wav"] = () => Music.LastTram().ToWave(.5f),
            ["music/embers.wav"] = () => Music.Embers().ToWave(.5f),
            ["ambience/rain.wav"] = () => Noises.Rain().ToWave(.22f),
            ["ambience/tram-ride.wav"] = () => Noises.TramRide().ToWave(.3f),
            ["ambience/kiln.wav"] = () => Noises.Kiln().ToWave(.25f),
            ["ambience/birds.wav"] = () => Noises.Birds().ToWave(.25f),
            ["films/window.avi"] = Clips.RainWindow,
            ["films/flame.avi"] = Clips.Flame
        };
        foreach (var (name, make) in Noises.Effects)
            makers[$"{(name.Contains('-') ? "voices" : "sounds")}/{name}.wav"] = () => make().ToWave(.45f);
        foreach (var (name, draw) in (Dictionary<string, Func<SKImage>>)new()
        {
            ["street-far.jpg"] = StreetArt.Far, ["street-middle.png"] = StreetArt.Middle, ["street-near.png"] = StreetArt.Near,
            ["tram.png"] = TramArt.Front, ["inside.png"] = TramArt.Inside, ["straps.png"] = TramArt.Straps,
            ["letter.png"] = () => PropArt.Letter(false), ["letter-light.png"] = () => PropArt.Letter(true),
            ["workshop-far.jpg"] = WorkshopArt.Far, ["workshop-middle.png"] = WorkshopArt.Middle, ["workshop-near.png"] = WorkshopArt.Near,
            ["workshop-heat.png"] = WorkshopArt.Heat,
            ["lantern.png"] = () => LanternArt.Single(false), ["lantern-lit.png"] = () => LanternArt.Single(true), ["spark.png"] = PropArt.Spark, ["petal.png"] = PropArt.Petal,
            ["climb-far.jpg"] = HillArt.ClimbFar, ["climb-middle.png"] = () => HillArt.ClimbMiddle(true), ["slope-middle.png"] = () => HillArt.ClimbMiddle(false),
            ["hill-far.jpg"] = HillArt.TopFar, ["hill-middle.png"] = HillArt.TopMiddle, ["hill-near.png"] = HillArt.TopNear,
            ["page.jpg"] = PropArt.Page, ["festival.png"] = PropArt.Poster, ["mask.png"] = PropArt.Mask, ["clouds.png"] = PropArt.Clouds, ["mist.png"] = PropArt.Mist, ["glow.png"] = PropArt.Glow,
            ["rising-far.png"] = () => LanternArt.Rising(3, 60, 16, 60), ["rising-near.png"] = () => LanternArt.Rising(4, 40, 60, 170)
        })
            makers[$"pictures/{name}"] = () => Encode(draw, name);
        return makers;
    }

    private static byte[] Encode(Func<SKImage> draw, string name)
    {
        using var picture = draw();
        using var data = name.EndsWith(".jpg", StringComparison.Ordinal) ? picture.Encode(SKEncodedImageFormat.Jpeg, 93) : picture.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }
}
