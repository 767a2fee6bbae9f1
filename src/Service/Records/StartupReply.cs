namespace Storvane.Service;

/// <summary>Everything that the application needs to know before it shows a drama.</summary>
public sealed record StartupReply(
    [WireKey(ApiCodes.Account)] AccountInfo? Account,
    [WireKey(ApiCodes.PromotedDramas)] PromotedDramaList? PromotedDramas,
    [WireKey(ApiCodes.DramaCatalogue)] DramaCatalogue? Catalogue,
    [WireKey(ApiCodes.Drama)] DramaDetail? Drama,
    [WireKey(ApiCodes.Notice)] Notice? Notice,
    [WireKey(ApiCodes.ClientConfig)] IReadOnlyDictionary<string, string?>? Config,
    [WireKey(ApiCodes.MinigameStatus)] MinigameStatus? Minigame,
    [WireKey(ApiCodes.AdBonus)] AdBonusInfo? AdBonus,
    [WireKey(ApiCodes.Triggers)] IReadOnlyList<Trigger?>? Triggers,
    [WireKey(ApiCodes.Languages)] IReadOnlyList<LanguageInfo?>? Languages,
    [WireKey(ApiCodes.StoreProducts)] IReadOnlyList<StoreProduct?>? StoreProducts,
    [WireKey(ApiCodes.Exchanges)] IReadOnlyList<ExchangeEntry?>? Exchanges,
    [WireKey(ApiCodes.UserStatus)] UserStatus? Status,
    [WireKey(ApiCodes.Analytics)] IReadOnlyList<string?>? AnalyticsAcks);

/// <summary>The bonus is what this login granted.</summary>
public sealed record AccountInfo(
    CurrencyAmounts? Bonus, [WireKey("isNewUser")] bool IsNewUser, [WireKey("isPayingUser")] bool IsPayingUser);

public sealed record CurrencyAmounts(int Ticket, int Ruby);

public sealed record PromotedDramaList(IReadOnlyList<PromotedDrama?>? Dramas);

/// <summary>Another application that banners may show; <c>At</c> names the places.</summary>
public sealed record PromotedDrama(string? Url, string? Image, string? PackageName, int Weight, IReadOnlyList<string?>? At);

public sealed record Notice(
    string? Title, string? Message, string? ActionText, string? Deeplink, IReadOnlyDictionary<string, string?>? Referrer);

public sealed record MinigameStatus(string? Game, bool Badge, bool IsAvailable, int AvailableAt);

public sealed record AdBonusInfo(int Bonus, string? Deeplink);

/// <summary>A pop-up that the application shows when its condition is met.</summary>
public sealed record Trigger(
    int Id,
    string? TitleKey,
    string? TextKey,
    string? ImageUrl,
    string? TriggerType,
    string? TriggerParam,
    string? ActionKey,
    string? ActionParam);

/// <summary>A place in a drama. Its members are never sent: it is written as an empty array, and read from any array.</summary>
[WireArray]
public sealed record EpisodeRef
{
    public int DramaId { get; init; }

    public int EpisodeId { get; init; }

    public int Value { get; init; }
}
