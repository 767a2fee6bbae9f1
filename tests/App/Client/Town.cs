using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Xml.Linq;
using Storvane.Host;
using Storvane.Player;
using Storvane.Samples.Story;
using Storvane.Service;
using Storvane.Tests;

namespace Storvane.App.Tests;

/// <summary>
/// A service with a small drama of two episodes, e1 with the chapters c1 to c3 and e2 with d1 and d2,
/// and the machines on which somebody reads it.
/// </summary>
internal sealed class Town : IDisposable
{
    public const string Package = "test.tram";

    public const string Reader = "mira", Password = "rain";

    private readonly string _folder = Directory.CreateTempSubdirectory("storvane").FullName;
    private readonly ConcurrentQueue<string> _requests = new();
    private readonly string? _fileKey;
    private readonly TimeProvider? _clock;

    /// <param name="fileKey">The key that the store demands for each file.</param>
    /// <param name="clock">The service's own.</param>
    public Town(string? fileKey = "a key as long as the cipher asks", TimeProvider? clock = null)
    {
        (_fileKey, _clock) = (fileKey, clock);
        Write("c2.dat.remap", BinarySerializer.Serialize(new Dictionary<int, string> { [10] = "a", [35] = "b", [52] = "c" }));
        foreach (var name in Assets)
            Write(name, RandomNumberGenerator.GetBytes(2048));
        Publish("Fine", "c1", "c2", "c3");
    }

    public static string[] Assets { get; } = ["c2/one.png", "c2/two.png", "c2/three.png"];

    public LocalService Service { get; private set; }

    private static DramaDetail Drama { get; } = new(
        7, "1", 1, "Night tram", Package, "", "", 1, DramaSex.Female,
        [new(70, "e1", "One", "", 1, 0, 3, 7), new(71, "e2", "Two", "", 2, 0, 2, 7)], null);

    private string Content => Folder("content");

    /// <summary>Brings out a version of the drama and its texts, with a service that knows no reader yet.</summary>
    [MemberNotNull(nameof(Service))]
    public void Publish(string ok, params string[] chapters)
    {
        Write("drama.dat", BinarySerializer.Serialize(new DramaData
        {
            id = "tram",
            package = Package,
            episodes = [Episode("e1", chapters), Episode("e2", "d1", "d2")],
        }));
        var manifest = WriteManifest();
        var english = new Dictionary<string, string>
        {
            ["OK"] = ok,
            ["DEFAULT_FEMALE_NAME"] = "Ann",
            ["APP_LIST_FEMALE_URL"] = "https://stories/?list=1",
            ["TOMO_CHAT_1"] = "Hm.",
        };
        var japanese = new Dictionary<string, string> { ["OK"] = "はい" };
        var languages = new ServedLanguage[]
        {
            new(new(1, "English", null, "en"), Drama, manifest, english),
            new(new(2, "日本語", null, "ja"), Drama, manifest, japanese),
        };
        Service?.Dispose();
        Service = new LocalService(new ServedStory(Content, languages) { FileKey = _fileKey }, clock: _clock)
        {
            OnRequest = _requests.Enqueue,
        };
    }

    public void Dispose()
    {
        Service.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    /// <summary>
    /// Starts the program on one of the reader's machines; what an earlier start there has written is there.
    /// </summary>
    public Machine Start(string machine = "desk", Dictionary<string, string>? settings = null, OutsideServices? outside = null) => new(
        Path.Combine(_folder, machine),
        new Settings(new Dictionary<string, string>(settings ?? [])
        {
            ["ApiAddress"] = Service.ApiAddress.ToString(),
            ["TokenAddress"] = Service.TokenAddress.ToString(),
        }),
        outside ?? new OutsideServices());

    public static Task<byte[]?> Load(ResourceProvider provider, string path)
    {
        var loaded = new TaskCompletionSource<byte[]?>();
        ResourceProvider.LoadData(provider, path, loaded.SetResult);
        return loaded.Task;
    }

    public string Folder(string name) => Directory.CreateDirectory(Path.Combine(_folder, name)).FullName;

    /// <summary>Saves as another program might.</summary>
    public Task Save(ChapterProgress progress, string nickname)
    {
        var options = new ServiceOptions
        {
            ApiAddress = Service.ApiAddress,
            TokenAddress = Service.TokenAddress,
            ClientSecret = "",
            UserName = Reader,
            Password = Password,
            PackageName = Package,
            AppVersion = "0",
        };
        return new ApiClient(options, new RequestRunner(1)).SaveGameProgress(progress, nickname, 1, 1);
    }

    /// <summary>The files asked for since the last time, by their names in the drama.</summary>
    public string[] TakeFiles() => [.. Take().Where(request => request.StartsWith('/')).Select(NameOf)];

    /// <summary>The operations asked for since the last time, each as its codes with what goes with them.</summary>
    /// <param name="count">Some are still on their way when the reader can go on.</param>
    public string TakeOperations(int count)
    {
        Patience.Until(() => _requests.Count >= count, () => $"{count} requests don't come, only:\n{string.Join('\n', _requests)}");
        return string.Join(" | ", Take().Where(request => request.StartsWith('[')).Select(Describe));
    }

    private string[] Take()
    {
        var taken = _requests.ToArray();
        _requests.Clear();
        return taken;
    }

    private string NameOf(string path) =>
        Directory.EnumerateFiles(Content, "*", SearchOption.AllDirectories).Where(file => path.Contains(Hash(file)))
            .Select(file => Path.GetRelativePath(Content, file)).First();

    private static string Describe(string request)
    {
        using var calls = JsonDocument.Parse(request);
        return string.Join(" ", calls.RootElement.EnumerateArray().Where(call => call.ValueKind != JsonValueKind.Null).Select(call =>
        {
            var values = call.EnumerateObject()
                .Where(member => member.Name != "id" && member.Value.ValueKind != JsonValueKind.Null)
                .Select(member => Describe(member.Value)).ToArray();
            var code = call.GetProperty("id").GetString();
            return values is [] ? code : $"{code}({string.Join(",", values)})";
        }));
    }

    /// <summary>Of a place in the story the ids, then the trust that the story remembers now and from the chapter's beginning.</summary>
    private static string Describe(JsonElement value) => value.ValueKind switch
    {
        JsonValueKind.Array when value[0].GetString()!.Length == 32 => $"{value.GetArrayLength()} hashes",
        JsonValueKind.String when RecordJson.Read<SaveData>(value.GetString()) is { chapterId: not null } place =>
            $"{place.episodeId} {place.chapterId} {place.commandId} {place.variables?["trust"]}/{place.variablesInit?["trust"]}",
        _ => value.ToString(),
    };

    private static DramaData.Episode Episode(string id, params string[] chapters) => new()
    {
        id = id,
        chapters = [.. chapters.Select(chapter => new DramaData.Chapter { id = chapter, path = chapter + ".DAT" })],
    };

    private byte[] WriteManifest()
    {
        var assets = Directory.EnumerateFiles(Content, "*", SearchOption.AllDirectories).Select(file => new XElement("asset",
            new XAttribute("path", Path.GetRelativePath(Content, file)),
            new XAttribute("hash", Hash(file))));
        var metrics = new XElement("metrics", new XElement("m", new XAttribute("k", "12"), new XAttribute("v", "left")));
        var manifest = new XElement("manifest", new XAttribute("data", "drama.dat"),
            new XElement("episodes", new XElement("episode",
                new XElement("assets", assets),
                new XElement("chapters", new XElement("chapter", metrics)))));
        var text = Encoding.UTF8.GetBytes(manifest.ToString());
        Write("manifest.xml", text);
        return text;
    }

    private void Write(string name, byte[] content) => SafeFile.Write(Path.Combine(Content, name), content);

    private static string Hash(string file) => Convert.ToHexStringLower(MD5.HashData(File.ReadAllBytes(file)));
}

/// <summary>One start of the program on a machine, with its client, its records and the reader's save.</summary>
internal sealed class Machine
{
    public Machine(string folder, Settings values, OutsideServices outside)
    {
        Folders = new Folders(folder);
        Records = new LocalRecords(new LocalStore(Folders.Data));
        var settings = new DeploymentSettings(values);
        var crash = new CrashReportMetadata(new CrashLog(Folders.Data));
        var preferences = new Preferences(Path.Combine(Folders.Data, "preferences.json"));
        preferences.Set("uuid", Town.Reader);
        preferences.Set("guid", Town.Password);
        Profile = new UserProfileService(preferences, Records, crash, settings);
        Analytics = new AnalyticsService(Records, settings, outside);
        Client = new GameClient(Town.Package, settings, Profile, Records, crash, Analytics);
        Saves = new LocalSaveStore(Records);
    }

    public Folders Folders { get; }
    public LocalRecords Records { get; }
    public UserProfileService Profile { get; }
    public AnalyticsService Analytics { get; }
    public GameClient Client { get; }
    public LocalSaveStore Saves { get; }

    public async Task<LoginResult> SignIn(string language = "English")
    {
        await Client.DownloadLanguageList();
        await Client.SetLanguage(language);
        LocalizedText.SetI18N((await Client.DownloadI18N()).ToDictionary(text => text.Key, text => (string?)text.Value));
        var login = await Client.Login(null, Town.Package, "");
        Saves.Load(login.Status!.UserId, language);
        return login;
    }
}
