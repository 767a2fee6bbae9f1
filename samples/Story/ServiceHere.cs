using Storvane.App;
using Storvane.Host;
using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>The whole service inside this program, and a client that is connected to it.</summary>
internal sealed class ServiceHere : IDisposable
{
    private static readonly string[][] ChatLines =
    [
        ["It has paper, a wick and a grudge. I've tried the first two.", "You might be right, [MC]. I did once call it stubborn. In front of the others.", "There. It listened to you. Typical."],
        ["У него есть бумага, фитиль и обида. Первые два я уже менял.", "Может, ты и прав, [MC]. Однажды я назвал его упрямым. При остальных.", "Вот. Тебя он послушал. Как всегда."],
        ["紙と、芯と、それから恨みがあるんだ。最初のふたつは替えてみた。", "[MC]の言うとおりかもな。前に一度、頑固だって言ったんだ。みんなの前で。", "ほら。あんたの言うことは聞く。いつもこうだ。"]
    ];

    private readonly LocalService _service;
    private readonly RequestRunner _runner = new(2);

    public ServiceHere(string folder, IReadOnlyDictionary<string, string> texts, int language, Folders folders)
    {
        var drama = new DramaDetail(Opener.DramaId, "1", 1, "A Letter for Lantern Hill", "lantern-hill", "", "", 1, default,
            [new EpisodeInfo(Opener.EpisodeId, "1", "A Letter for Lantern Hill", "", 1, 1, 3, Opener.DramaId)], null);
        _service = new LocalService(new ServedStory(folder, drama)
        {
            Texts = new Dictionary<LanguageInfo, IReadOnlyDictionary<string, string>> { [Languages.All[language]] = texts },
            PaidChoices = [new LocalProduct(1, "peek", 0, Opener.DramaId, Opener.EpisodeId, 1, 1, 0, 0)],
            ChatLines = ChatLines[language]
        });
        var identity = new InstallIdentity(new Preferences(Path.Combine(folders.Data, "preferences.json")));
        Client = new ApiClient(new ServiceOptions
        {
            ApiAddress = _service.ApiAddress,
            TokenAddress = _service.TokenAddress,
            ClientSecret = "",
            UserName = identity.GetOrCreateUuid(),
            Password = identity.GetOrCreateGuid(),
            PackageName = Device.ApplicationId,
            AppVersion = Device.ApplicationVersion,
            LogWarning = text => Log.Warn(text),
            LogError = text => Log.Error(text)
        }, _runner);
    }

    public ApiClient Client { get; }

    public void Dispose()
    {
        _runner.Dispose();
        _service.Dispose();
    }
}
