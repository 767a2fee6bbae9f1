using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>Decides which season is read. Each has a place of its own in the story, which the service keeps.</summary>
public sealed class SeasonChoice(Session session, Func<Task> openChapter)
{
    private const string KnownSeasons = "ep_count";

    private readonly DramaData.Episode[] _seasons = session.Drama.episodes ?? [];

    /// <summary>
    /// Goes on with the season that was read last. False when the reader has to choose one, because there is a new season or they have read
    /// none yet: their choice then opens the chapter.
    /// </summary>
    public async Task<bool> Resume()
    {
        var severalSeasons = _seasons.Length > 1;
        session.Menu.SetSeasons(severalSeasons ? await MakeEntries() : null);
        session.Menu.SetSelectedSeason(null);
        if (!severalSeasons)
        {
            await Select(_seasons.FirstOrDefault()?.id);
            return true;
        }
        if (session.Save.Data is { episodeId.Length: > 0 } last)
        {
            // The season may have been published again with another id.
            var season = session.Client.GetChapterPosition(last.chapterId).Episode;
            await Select(_seasons.ElementAtOrDefault(season - 1)?.id ?? last.episodeId);
            if (session.Preferences.GetInt(KnownSeasons, -1) == _seasons.Length)
                return true;
            // The service may not have this place yet. It has to be sent before another season takes its place here.
            session.Upload.Enabled = true;
        }
        session.Loading.SetVisible(false);
        session.Menu.ShowSeasonSelection(closable: false);
        return false;
    }

    private async Task<IReadOnlyList<SeasonEntry>> MakeEntries()
    {
        var pictures = new ResourceSet();
        foreach (var season in _seasons.Where(season => !string.IsNullOrEmpty(season.thumbnail)))
            pictures.Register<TextureLoader>(season.thumbnail!);
        var loaded = new TaskCompletionSource();
        pictures.Load(loaded.SetResult);
        await loaded.Task;
        session.Ended.ThrowIfCancellationRequested();
        // Another start loads them anew.
        session.Ended.Register(() =>
        {
            session.Menu.SetSeasons(null);
            pictures.UnloadAll();
        });
        return [.. _seasons.Select((season, index) => MakeEntry(season, index + 1, pictures.Get<Texture>(season.thumbnail ?? "")))];
    }

    private SeasonEntry MakeEntry(DramaData.Episode season, int number, Texture? picture) => new(
        season.id,
        picture is null && string.IsNullOrEmpty(season.name) ? $"Season {number}" : season.name,
        picture,
        () => MainThread.LetRun(ChangeTo(season.id)));

    /// <summary>
    /// The place in the season that is left goes to the service first, so that it is there when the reader comes back. When it can't,
    /// the reader stays: this machine keeps only one place.
    /// </summary>
    private async Task ChangeTo(string? id)
    {
        if (!await session.Loading.Try(() => session.Upload.Send(session.Ended)))
            return;
        session.Menu.CloseAll();
        session.Player.Ui.CloseModals();
        session.Player.Engine.Reset();
        await Select(id);
        session.Preferences.Set(KnownSeasons, _seasons.Length);
        session.Preferences.Save();
        await openChapter();
    }

    private async Task Select(string? id)
    {
        session.Loading.SetVisible(true);
        session.TakePlace(await session.Loading.Retry(() => session.Client.LoadGameProgress(id, session.Ended), session.Ended));
    }
}
