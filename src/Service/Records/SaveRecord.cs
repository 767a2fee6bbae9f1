/*
 * Models what the service returns about saved progress. The replies are maps whose keys are the
 * ApiCodes, and a part that is missing is read as null.
 */
namespace Storvane.Service;

/// <summary>A save as the service keeps it; see <see cref="ChapterProgress"/> for the numbers.</summary>
public sealed record SaveRecord(
    int DramaId,
    int EpisodeId,
    int StoryId,
    int LanguageId,
    int ChapterId,
    int CommandId,
    int SaveSlot,
    int Point,
    string? LastPlayedAt,
    int Serial,
    string? Version,
    string? Data);

public sealed record DramaNickname(int DramaId, string? Nickname, string? Version);

/// <summary>
/// Without its keys this reads as not available, with zeros for the numbers.
/// </summary>
public sealed record DailyRubyState(bool Available, int Ruby, int Day, int NextTs);

/// <summary>
/// Lists and their entries can both be null, so check each before use.
/// </summary>
public sealed record ProgressLoadReply(
    [WireKey(ApiCodes.UserStatus)] UserStatus? Status,
    [WireKey(ApiCodes.Saves)] IReadOnlyList<SaveRecord?>? Saves,
    [WireKey(ApiCodes.Nicknames)] IReadOnlyList<DramaNickname?>? Nicknames,
    [WireKey(ApiCodes.LocalProducts)] IReadOnlyList<LocalProduct?>? LocalProducts,
    [WireKey(ApiCodes.DailyRuby)] DailyRubyState? DailyRuby);

/// <summary>The answer to a move within the drama.</summary>
public sealed record ChapterReply(
    [WireKey(ApiCodes.UserStatus)] UserStatus? Status, [WireKey(ApiCodes.Saves)] IReadOnlyList<SaveRecord?>? Saves);

/// <summary>
/// Unlike ChapterReply, this carries a result and no saves.
/// </summary>
public sealed record ChapterEndReply(
    [WireKey(ApiCodes.UserStatus)] UserStatus? Status, [WireKey(ApiCodes.ChapterEnd)] ChapterEndResult? Result);

public sealed record ChapterEndResult(CurrencyAmounts? Bonus);
