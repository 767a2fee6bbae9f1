using System.Security.Cryptography;
using System.Xml.Linq;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>
/// The story as the player reads it: files in a folder, made from the script and by the code that draws and sounds.
/// Pictures and sounds are made once and kept until that code changes; the script is read anew each time.
/// </summary>
internal sealed class StoryFolder(string root, string scripts)
{
    private static readonly string[] ChapterNames = ["1-rain", "2-embers", "3-petals"];

    private int _done;

    public string Root { get; } = root;

    /// <summary>How much has been made, from 0 to 1.</summary>
    public float Progress => _done / (float)Assets.All.Count;

    /// <summary>Makes what is missing. Heavy work: call it beside the main thread.</summary>
    public void Make()
    {
        for (var language = 0; language < Languages.All.Length; language++)
            WriteScripts(language);

        var stamp = At("made-by");
        var code = typeof(StoryFolder).Module.ModuleVersionId.ToString();
        var isCurrent = File.Exists(stamp) && File.ReadAllText(stamp) == code;
        if (isCurrent && Assets.All.Keys.All(name => File.Exists(At(name))))
        {
            _done = Assets.All.Count;
            return;
        }

        Parallel.Invoke(
            () => StoryEffect.WriteAll(At("effects")),
            () => People.WriteAll(Root),
            () => Parallel.ForEach(Assets.All, asset =>
            {
                SafeFile.Write(At(asset.Key), asset.Value());
                Interlocked.Increment(ref _done);
            }));
        WriteManifest();
        File.WriteAllText(stamp, code);
    }

    /// <summary>The drama in one of its languages.</summary>
    public DramaData Drama(int language) =>
        BinarySerializer.Deserialize<DramaData>(File.ReadAllBytes(At(DramaFile(language))))
        ?? throw new InvalidDataException("The story was not written as it should be.");

    private static string DramaFile(int language) => $"{Languages.All[language].Iso}/drama.dat";

    private void WriteScripts(int language)
    {
        var iso = Languages.All[language].Iso!;
        var texts = Languages.Texts(scripts, language);
        Write($"{iso}/scene.dat", Places.Describe(texts["LETTER_ADDRESS"]));
        foreach (var name in ChapterNames)
            Write($"{iso}/{name}.dat", ScriptReader.Read(name, File.ReadAllText(Path.Combine(scripts, name + ".story")), language));
        Write(DramaFile(language), new DramaData
        {
            id = "lantern-hill",
            package = "lantern-hill",
            lang = iso,
            defaultPlayerName = texts["READER_NAME"],
            episodes =
            [
                new DramaData.Episode
                {
                    id = "1",
                    name = texts["STORY_TITLE"],
                    thumbnail = "pictures/festival.png",
                    chapters = [.. ChapterNames.Select(name => DescribeChapter(iso, name))]
                }
            ]
        });
    }

    private static DramaData.Chapter DescribeChapter(string iso, string name) => new()
    {
        id = name,
        path = $"{iso}/{name}.dat",
        modules = new Dictionary<string, string> { ["Scene2D"] = $"{iso}/scene.dat" }
    };

    /// <summary>What the application would download: for now everything belongs to the one episode.</summary>
    private void WriteManifest()
    {
        var assets = Directory.EnumerateDirectories(Root)
            .SelectMany(folder => Directory.EnumerateFiles(folder))
            .Select(file => Path.GetRelativePath(Root, file).Replace('\\', '/'))
            .Order(StringComparer.Ordinal)
            .Select(name => new XElement("asset", new XAttribute("path", name), new XAttribute("hash", Hash(name))));
        new XElement("manifest", new XAttribute("data", DramaFile(0)),
            new XElement("episodes", new XElement("episode", new XElement("assets", assets)))).Save(At("manifest.xml"));
    }

    private string Hash(string name) => Convert.ToHexStringLower(MD5.HashData(File.ReadAllBytes(At(name))));

    private void Write(string name, object record) => SafeFile.Write(At(name), BinarySerializer.Serialize(record));

    private string At(string name) => Path.Combine(Root, name);
}
