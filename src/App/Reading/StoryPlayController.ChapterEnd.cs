using System.Globalization;
using Storvane.Host;
using Storvane.Player;
using Storvane.Service;

namespace Storvane.App;

public sealed partial class StoryPlayController
{
    private const string LastEpisode = "lreid", LastChapter = "lrcid";

    /// <summary>Chapters of the first episode whose end is an event of its own.</summary>
    private static readonly int[] Milestones = [5, 10];

    private bool IsLastEpisode => _session.Drama.episodes is [.., var last] && last.id == _session.Place.episodeId;

    /// <summary>Also true when the drama doesn't have the episode.</summary>
    private bool IsLastChapter
    {
        get
        {
            var episode = _session.Drama.episodes?.FirstOrDefault(episode => episode.id == _session.Place.episodeId);
            if (episode is { chapters: null or [] })
                Log.Error($"The episode {episode.id} has no chapters");
            return episode?.chapters is not [.., var last] || last.id == _session.Place.chapterId;
        }
    }

    /// <summary>The first chapter of an episode can be begun again for nothing.</summary>
    private bool IsFirstChapter =>
        (_session.Drama.episodes ?? []).Any(episode => episode.chapters is [var first, ..] && first.id == _session.Place.chapterId);

    private Action? DramaList(string metric) => !_session.Menu.HasMoreStories ? null : () =>
    {
        _session.Analytics.TrackMetric("click", metric);
        _session.Menu.OpenMoreStories();
    };

    private async Task EndChapter()
    {
        var (ended, newer) = await _session.Loading.Retry(
            () => _session.Loading.Busy(() => _session.Upload.EndChapter(_session.Ended)), _session.Ended);
        if (newer is not null)
            await Follow(newer);
        if (ended is not var (bonus, status))
            return;
        _session.Menu.ShowRubyCounter(bonus.Ruby > 0);
        _session.Menu.ShowTicketCounter(true);
        _session.ApplyStatus(status);
        _ui.SetTextBoxVisible(false);
        await _session.Menu.ShowEpisodeBonus(bonus.Ticket, bonus.Ruby, _session.Place.chapterId);

        var (episode, chapter) = _session.Client.GetChapterPosition(_session.Place.chapterId);
        if (!IsLastChapter)
        {
            ShowChapterEnd();
            ReportCompletion(LastChapter, chapter, _session.Analytics.SendChapterCompleted);
            return;
        }
        await _session.Menu.ShowReview();
        ShowGameEnd();
        ReportCompletion(LastEpisode, episode, _session.Analytics.SendEpisodeCompleted);

        // Finishing the same one again isn't reported.
        void ReportCompletion(string preference, int number, Action<string> send)
        {
            if (_session.Preferences.GetInt(preference, -1) == number)
                return;
            send(number.ToString(CultureInfo.InvariantCulture));
            if (preference == LastChapter && episode == 1 && Milestones.Contains(number))
                _session.Analytics.SendChapterMilestone(number);
            _session.Preferences.Set(preference, number);
            _session.Preferences.Save();
        }
    }

    private void ShowChapterEnd() => _ui.ShowChapterEnd(
        IsFirstChapter,
        () => RestartChapter("RESTART_CONFIRM_MESSAGE"),
        () => Pay(1, _session.Client.NextChapter),
        DramaList("ch_end_url"));

    private void ShowGameEnd() => _ui.ShowGameEnd(
        IsFirstChapter,
        () => RestartChapter("RESTART_FINAL_CHAPTER"),
        () => Pay(0, RestartEpisode, MessageKeys.RestartEpisode, "RESTART_FROM_FIRST"),
        IsLastEpisode ? null : () => _session.Menu.ShowSeasonSelection(closable: true),
        DramaList("dr_end_url"));

    private void RestartChapter(string textKey) =>
        Pay(IsFirstChapter ? 0 : 1, _session.Client.RestartChapter, MessageKeys.RestartChapter, textKey);

    /// <summary>Moves the reader if they have enough tickets and agree. The service takes the tickets.</summary>
    private void Pay(
        int tickets, Func<SaveData, CancellationToken, Task<ChapterMove>> move, string? titleKey = null, string? textKey = null)
    {
        MainThread.LetRun(MoveIfAgreed());

        async Task MoveIfAgreed()
        {
            if (textKey is not null)
            {
                if (tickets > 0)
                    await _session.Loading.WaitFor(_session.RefreshBalances(tickets));
                if (!HasTickets() || !await _session.Menu.ShowConfirm(new LocalizedText(titleKey), new LocalizedText(textKey)))
                    return;
            }
            await Move(async place =>
            {
                // The question for the newest place has brought the balances, which may have changed at another machine.
                _session.ApplyStatus(await _session.Client.GetLastStatus(tickets, _session.Ended));
                return HasTickets() ? await move(place, _session.Ended) : throw new OperationCanceledException("A ticket is missing");
            });
        }

        bool HasTickets() => _session.Menu.CheckRequiredAssets(0, tickets, 0);
    }

    private async Task<ChapterMove> RestartEpisode(SaveData place, CancellationToken cancellation) =>
        new(await _session.Client.ResetGameProgress(place, cancellation), null);

    /// <summary>The menu's way back to the beginning; the reader has agreed already.</summary>
    private Task RestartGame() => Move(place => RestartEpisode(place, _session.Ended));
}
