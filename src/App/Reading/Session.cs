using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>
/// What one start has brought together, for whatever happens until the next one. Choosing another language begins another start.
/// </summary>
public sealed record Session
{
    public required StoryPlayer Player { get; init; }
    public required LoadingUI Loading { get; init; }
    public required MenuController Menu { get; init; }
    public required GameClient Client { get; init; }
    public required LocalSaveStore Save { get; init; }
    public required SaveUpload Upload { get; init; }
    public required AnalyticsService Analytics { get; init; }
    public required AdService Ads { get; init; }
    public required MinigameRegistry Minigames { get; init; }
    public required Preferences Preferences { get; init; }
    public required LocalStore Files { get; init; }
    public required DramaData Drama { get; init; }
    public required ContentCache Downloads { get; init; }

    /// <summary>As its speakers name it.</summary>
    public required string Language { get; init; }

    /// <summary>Shows what the login has brought, before the first chapter of this start begins.</summary>
    public required Func<Task> Greet { get; init; }

    /// <summary>The first start since the program was opened.</summary>
    public required bool IsFirst { get; init; }

    /// <summary>To be called with every status that the service sends.</summary>
    public required Action<UserStatusView?> ApplyStatus { get; init; }

    /// <summary>
    /// Asks for the balances, which may have changed at another machine, and if there are fewer tickets than this for one that may be due.
    /// If it fails, the old ones stay.
    /// </summary>
    public required Func<int, Task> RefreshBalances { get; init; }

    /// <summary>Cancelled when another start begins, so that what is still running for this one ends without a message.</summary>
    public required CancellationToken Ended { get; init; }

    /// <summary>The place in the story. There is one as soon as a season has been chosen.</summary>
    public SaveData Place => Save.Data ?? throw new InvalidOperationException("No season has been chosen yet.");

    /// <summary>Every season has a backlog of its own in every language; that of the first has no number.</summary>
    public string BacklogFile
    {
        get
        {
            var season = Array.FindIndex(Drama.episodes ?? [], episode => episode.id == Place.episodeId) + 1;
            return $"{LanguageName.Folder(Language)}/backlog{(season > 1 ? season : "")}";
        }
    }

    /// <summary>Takes the place that the service knows, unless this machine knows a newer one.</summary>
    public void TakePlace(ServerSave known)
    {
        if (Save.ApplyServerSave(known))
            Files.Delete(BacklogFile); // its lines don't lead there
    }
}
