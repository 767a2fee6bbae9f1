/*
 * Runs the story's service inside the program and connects a client to it. The constructor
 * describes each language of the story to the service, then builds the client from the addresses
 * that the service reports and an identity kept in the data folder. The story's manifests and
 * dramas are read from disk here, so StoryFolder.Open must have finished first.
 */
using Storvane.App;
using Storvane.Host;
using Storvane.Player;
using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>The whole service inside this program, and a client that is connected to it.</summary>
internal sealed class ServiceHere : IDisposable
{
    private readonly LocalService _service;
    private readonly RequestRunner _runner = new(1);

    public ServiceHere(StoryFolder story, string scripts, Folders folders)
    {
        // Evaluated only when the list is spread below. The place in Languages.All selects the
        // drama, manifest and texts alike, so they stay in the same language.
        var languages = Languages.All.Select((info, place) =>
            new ServedLanguage(info, Describe(story.Drama(place)), story.Manifest(place), Languages.Texts(scripts, place)));
        _service = new LocalService(
            new ServedStory(story.Root, [.. languages]) { WhenMade = story.WhenMade, Size = story.Size }, folders.Data);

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

    /// <summary>What a service says about a drama before anybody opens it. It counts the seasons from 1 and names them by that.</summary>
    private static DramaDetail Describe(DramaData drama)
    {
        // The second season has place 1, so it gets number 2.
        var seasons = drama.episodes!.Select((season, place) =>
            new EpisodeInfo(place + 1, season.id, season.name, "", place + 1, 1, season.chapters!.Length, Opener.DramaId));
        return new(Opener.DramaId, "1", 1, drama.episodes![0].name, drama.package, "", "", 1, DramaSex.Female, [.. seasons], null);
    }

    public void Dispose()
    {
        // The client's runner ends before the service that answers it.
        _runner.Dispose();
        _service.Dispose();
    }
}
