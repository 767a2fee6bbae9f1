using Storvane.App;
using Storvane.Host;
using Storvane.Player;
using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>
/// Everything that the application needs from outside, on this machine: the story's files, the service, and stand-ins for the services
/// of others.
/// </summary>
internal sealed class Surroundings : IDisposable
{
    private const int DramaId = 1;

    private readonly StoryFolder _story;
    private readonly Task<ServedStory> _opened;
    private readonly LocalService _service;
    private readonly StandInLayer _cards = new();

    /// <param name="story">Where the story's files are, or will be made.</param>
    public Surroundings(Folders folders, string? story = null)
    {
        var scripts = Path.Combine(AppContext.BaseDirectory, "Script");
        _story = new StoryFolder(story ?? Path.Combine(folders.Cache, "story"), scripts);
        _opened = Task.Run(() => Open(scripts));
        _service = new LocalService(Serve(), folders.Data);
        Outside = new OutsideServices
        {
            Store = new TestStore(_cards, folders.Data),
            RewardedVideo = new TestVideo(_cards),
            Interstitials = new TestPages(_cards),
            OfferWall = new TestOfferWall(_cards, (reader, points) => _service.Credit(reader, points)),
            Attribution = new TestAttribution(),
            SocialNetwork = new TestSocialNetwork(),
            GamesServices = new TestGamesServices(),
        };
    }

    public LocalService Service => _service;

    public OutsideServices Outside { get; }

    /// <summary>Settings that lead the application here. A service without a key would be off, so the stand-ins get a dummy one.</summary>
    public Settings Settings => new(new Dictionary<string, string>
    {
        [nameof(DeploymentSettings.ApiAddress)] = _service.ApiAddress.ToString(),
        [nameof(DeploymentSettings.TokenAddress)] = _service.TokenAddress.ToString(),
        [nameof(DeploymentSettings.NetworkAGameId)] = "test",
        [nameof(DeploymentSettings.NetworkBAppId)] = "test",
        [nameof(DeploymentSettings.NormalAdUnit)] = "test",
        [nameof(DeploymentSettings.OfferWallKey)] = "test",
        [nameof(DeploymentSettings.AttributionDevKey)] = "test",
        [nameof(DeploymentSettings.SocialAppId)] = "test",
        [nameof(DeploymentSettings.GamesServicesAppId)] = "test",
    });

    /// <summary>Lets the stand-ins show their cards over everything else.</summary>
    public void ShowOn(Screen screen) => screen.Add(_cards);

    /// <summary>The mistakes in the story's scripts, because of which it can't be played.</summary>
    public string? Mistakes => (_opened.Exception?.InnerException as ScriptException)?.Message;

    /// <summary>If there are mistakes, tells them on a card, and calls back when they have been read.</summary>
    public async void TellMistakes(Action told)
    {
        await Task.WhenAny(_opened);
        if (Mistakes is null)
            return;
        await _cards.Ask("The story can’t be played like this", Mistakes.Replace("\n", "\n\n"), "Close");
        told();
    }

    public void Dispose()
    {
        _service.Dispose();
        Task.WhenAny(_opened).Wait();
        _story.Dispose();
    }

    /// <summary>The story as soon as there is one. While its scripts have mistakes, there is none.</summary>
    private async Task<ServedStory> Serve()
    {
        await Task.WhenAny(_opened);
        if (Mistakes is null)
            return await _opened;
        Log.Error(Mistakes);
        return await new TaskCompletionSource<ServedStory>().Task;
    }

    private ServedStory Open(string scripts)
    {
        _story.Open();
        var languages = Languages.All.Select((info, place) =>
            new ServedLanguage(info, Describe(_story.Drama(place)), _story.Manifest(place), Languages.Texts(scripts, place)));
        return new ServedStory(_story.Root, [.. languages]) { WhenMade = _story.WhenMade, Size = _story.Size };
    }

    /// <summary>The service's description of the drama. Seasons are numbered from 1.</summary>
    private static DramaDetail Describe(DramaData drama)
    {
        var seasons = drama.episodes!.Select((season, place) =>
            new EpisodeInfo(place + 1, season.id, season.name, "", place + 1, 1, season.chapters!.Length, DramaId));
        return new(DramaId, "1", 1, drama.episodes![0].name, drama.package, "", "", 1, DramaSex.Female, [.. seasons], null);
    }
}
