using Storvane.App;
using Storvane.Host;
using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>The whole service inside this program, and a client that is connected to it.</summary>
internal sealed class ServiceHere : IDisposable
{
    private readonly LocalService _service;
    private readonly RequestRunner _runner = new(1);

    public ServiceHere(string folder, IReadOnlyDictionary<string, string> texts, int language, Folders folders)
    {
        var title = texts["STORY_TITLE"];
        var drama = new DramaDetail(Opener.DramaId, "1", 1, title, "lantern-hill", "", "", 1, default,
            [new EpisodeInfo(Opener.EpisodeId, "1", title, "", 1, 1, 3, Opener.DramaId)], null);
        _service = new LocalService(new ServedStory(folder, drama)
        {
            Texts = new Dictionary<LanguageInfo, IReadOnlyDictionary<string, string>> { [Languages.All[language]] = texts },
            PaidChoices = [new LocalProduct(1, "peek", 0, Opener.DramaId, Opener.EpisodeId, 1, 1, 0, 0)],
            ChatLines = [texts["TOMO_CHAT_1"], texts["TOMO_CHAT_2"], texts["TOMO_CHAT_3"]]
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
