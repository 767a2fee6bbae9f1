using System.Security.Cryptography;
using System.Text;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>
/// The story's files in a folder, as a service hands them out. Scripts are converted at each start. Pictures and sounds are made by code,
/// in the background or when they are asked for, and kept until that code changes.
/// </summary>
internal sealed class StoryFolder(string root, string scripts) : IDisposable
{
    /// <summary>The title is a key of the texts, or stands here as it is.</summary>
    public static readonly (string Id, string Title, string Picture, string[] Chapters)[] Seasons =
    [
        ("1", "STORY_TITLE", "pictures/season-1.jpg", ["1-rain", "2-embers", "3-petals"]),
        ("2", "SECOND_TITLE", "pictures/season-2.jpg", ["4-ring", "5-paws"])
    ];

    private readonly Dictionary<string, Asset> _assets = Assets.All.SelectMany(asset => asset.Files, KeyValuePair.Create)
        .ToDictionary(file => file.Value, file => file.Key);

    private readonly Dictionary<Asset, Task> _made = [];
    private readonly string _code = $"{typeof(StoryFolder).Module.ModuleVersionId} {typeof(Sheet).Module.ModuleVersionId}";
    private readonly CancellationTokenSource _closing = new();

    public string Root { get; } = root;

    /// <summary>
    /// Writes the scripts and manifests in each language, which takes a moment. The rest goes on in the background: all processors make
    /// the seasons' pictures and what the first chapter needs, then the other files follow one by one.
    /// </summary>
    /// <exception cref="ScriptException">A script has mistakes.</exception>
    public void Open()
    {
        var stamp = At("made-by");
        if (File.Exists(stamp) && File.ReadAllText(stamp) != _code)
            Directory.Delete(Root, recursive: true);
        SafeFile.Write(stamp, Encoding.UTF8.GetBytes(_code));

        try
        {
            Parallel.For(0, Languages.All.Length, WriteLanguage);
        }
        catch (AggregateException errors) when (errors.InnerExceptions.All(error => error is ScriptException))
        {
            throw new ScriptException(errors.InnerExceptions.SelectMany(error => error.Message.Split('\n')).Distinct());
        }
        _ = MakeAll(Drama(0).episodes!);
    }

    /// <summary>The drama in one of its languages.</summary>
    public DramaData Drama(int language) =>
        BinarySerializer.Deserialize<DramaData>(File.ReadAllBytes(At(DramaFile(language))))
        ?? throw new InvalidDataException("The story was not written as it should be.");

    /// <summary>The list of the drama's files in one of its languages, as the service's clients read it.</summary>
    public byte[] Manifest(int language) => File.ReadAllBytes(At(ManifestFile(language)));

    /// <summary>Waits until a file of the story can be read, and makes it if that hasn't begun.</summary>
    public Task WhenMade(string path) => _assets.TryGetValue(path, out var asset) ? Make(asset) : Task.CompletedTask;

    /// <summary>Waits until everything that a chapter needs can be read.</summary>
    public Task WhenMade(DramaData.Chapter chapter) => Task.WhenAll(chapter.assets!.Select(WhenMade));

    /// <summary>The length of a file in kilobytes; before it is made, an average.</summary>
    public int Size(string path) => new FileInfo(At(path)) is { Exists: true } file ? (int)(file.Length / 1024) + 1 : 700;

    /// <summary>Makes nothing more, and waits for what is being made.</summary>
    public void Dispose()
    {
        _closing.Cancel();
        Task[] begun;
        lock (_made)
            begun = [.. _made.Values];
        Task.WhenAll(begun).ContinueWith(_ => { }).Wait();
    }

    private async Task MakeAll(DramaData.Episode[] seasons)
    {
        try
        {
            await Task.WhenAll([.. seasons.Select(season => WhenMade(season.thumbnail!)), WhenMade(seasons[0].chapters![0])]);
            foreach (var asset in Assets.All)
                await Make(asset);
            // Making them takes several times the memory that reading needs. Reading allocates too little to start a collection by itself.
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            Log.Error("Part of the story can't be made", error);
        }
    }

    private Task Make(Asset asset)
    {
        lock (_made)
        {
            if (!_made.TryGetValue(asset, out var making) || making.IsFaulted)
            {
                _made[asset] = making = asset.Files.All(file => File.Exists(At(file)))
                    ? Task.CompletedTask
                    : Task.Run(() => asset.Write(Root), _closing.Token);
            }
            return making;
        }
    }

    private void WriteLanguage(int language)
    {
        var iso = Languages.All[language].Iso!;
        var texts = Languages.Texts(scripts, language);
        var scene = Places.Describe(texts["LETTER_ADDRESS"]);
        Write($"{iso}/scene.dat", scene);
        var variables = new Variables(["player", .. Offers.Choices.Select(choice => choice.Key)]);
        var drama = new DramaData
        {
            id = "lantern-hill",
            package = "lantern-hill",
            lang = iso,
            defaultPlayerName = texts["READER_NAME"],
            episodes =
            [
                .. Seasons.Select((season, place) => new DramaData.Episode
                {
                    id = season.Id,
                    name = texts.GetValueOrDefault(season.Title, season.Title),
                    thumbnail = season.Picture,
                    chapters =
                    [
                        .. WriteChapters(season.Chapters, new Props(
                            scene, _assets.Keys, Offers.ChoicesIn(place + 1), People.Motions,
                            Seasons.SelectMany(other => other.Chapters), texts.Keys))
                    ]
                })
            ]
        };
        // The other languages would only repeat it.
        if (language == 0)
            variables.TellUnset();
        Write(DramaFile(language), drama);
        SafeFile.Write(At(ManifestFile(language)), Encoding.UTF8.GetBytes(StoryManifest.Write(DramaFile(language), drama, Hash)));

        IEnumerable<DramaData.Chapter> WriteChapters(string[] names, Props props) => names.Select(name => WriteChapter(name, props));

        DramaData.Chapter WriteChapter(string name, Props props)
        {
            var script = Path.Combine(scripts, name + ".story");
            if (!File.Exists(script))
                throw new ScriptException([$"there is no {name}.story beside the other chapters"]);
            var chapter = ScriptReader.Read(name, File.ReadAllText(script), language, props, variables);
            Write($"{iso}/{name}.dat", chapter);
            return new()
            {
                id = name,
                path = $"{iso}/{name}.dat",
                modules = new Dictionary<string, string> { ["Scene2D"] = $"{iso}/scene.dat" },
                assets = [$"{iso}/{name}.dat", $"{iso}/scene.dat", .. Assets.NeededBy(chapter, scene)]
            };
        }
    }

    /// <summary>
    /// The manifest is needed before the pictures are made, so their hashes are those of the code that makes them, not of their content.
    /// They are longer than digests, so that clients don't compare them with the content.
    /// </summary>
    private string Hash(string path) => _assets.ContainsKey(path)
        ? Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes($"{_code} {path}")))
        : ServedFiles.Digest(File.ReadAllBytes(At(path)));

    private static string DramaFile(int language) => $"{Languages.All[language].Iso}/drama.dat";

    private static string ManifestFile(int language) => $"{Languages.All[language].Iso}/manifest.xml";

    private void Write(string name, object record) => SafeFile.Write(At(name), BinarySerializer.Serialize(record));

    private string At(string name) => Path.Combine(Root, name);
}
