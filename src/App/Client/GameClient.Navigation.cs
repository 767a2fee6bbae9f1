using Storvane.Service;

namespace Storvane.App;

/// <summary>The beginning of a chapter that the service has agreed to.</summary>
/// <param name="Status">The balances afterwards; null when they are as before.</param>
public sealed record ChapterMove(SaveData Place, UserStatusView? Status);

public sealed partial class GameClient
{
    /// <summary>Goes on to the next chapter of the same episode, which may cost a ticket.</summary>
    public async Task<ChapterMove> NextChapter(SaveData data, CancellationToken cancellation = default)
    {
        var (episode, chapter) = GetChapterPosition(data.chapterId);
        if (Episodes.ElementAtOrDefault(episode - 1)?.chapters?.ElementAtOrDefault(chapter) is not { } next)
            throw new ClientException($"No chapter follows {data.chapterId} in its episode");
        var reply = await _api.LoadGameProgress(_dramaId, GetGlobalEpisodeId(next.id), chapter + 1, SaveSlot, cancellation);
        return await Move(data.BeginChapter(data.episodeId, next.id, data.variables), reply.Status, cancellation);
    }

    /// <summary>Goes to any chapter of the drama, with what the story remembered when the present one began.</summary>
    public async Task<ChapterMove> JumpToChapter(string nextChapterId, SaveData data, CancellationToken cancellation = default)
    {
        var (episode, chapter) = GetChapterPosition(nextChapterId);
        if (chapter == 0)
            throw new ClientException($"Chapter {nextChapterId} not found");
        var reply = await _api.JumpToChapter(_dramaId, GetGlobalEpisodeId(nextChapterId), chapter, SaveSlot, cancellation);
        return await Move(data.BeginChapter(Episodes[episode - 1].id, nextChapterId, data.variablesInit), reply.Status, cancellation);
    }

    /// <summary>Begins the chapter anew, as it began before.</summary>
    public async Task<ChapterMove> RestartChapter(SaveData data, CancellationToken cancellation = default)
    {
        var (episode, chapter) = GetChapterPosition(data.chapterId);
        ChapterReply? reply;
        try
        {
            reply = await Pay(
                $"chapter {data.chapterId}",
                () => _api.RestartChapter(_dramaId, GetGlobalEpisodeId(data.chapterId), chapter, SaveSlot, cancellation),
                cancellation);
        }
        catch (ServiceException) when ((episode, chapter) == (1, 1))
        {
            // Nothing can be refused to somebody who only wants to begin.
            return new ChapterMove(await ResetGameProgress(data, cancellation), null);
        }
        return await Move(
            data.BeginChapter(data.episodeId, data.chapterId, data.variablesInit), reply is null ? _status : reply.Status, cancellation);
    }

    /// <summary>Tells the service that a chapter has been read, with the place at its end, and gives the bonus for it.</summary>
    public async Task<(CurrencyAmounts Bonus, UserStatusView? Status)> EndChapter(SaveData data, CancellationToken cancellation = default)
    {
        var reply = await _api.EndChapter(BuildSaveRequest(data), cancellation);
        ReportProgress(data);
        return (reply.Result?.Bonus ?? new CurrencyAmounts(0, 0), View(reply.Status));
    }

    private async Task<ChapterMove> Move(SaveData place, UserStatus? status, CancellationToken cancellation)
    {
        await SaveGameProgress(place, cancellation);
        return new ChapterMove(place, View(status));
    }
}
