namespace Storvane.Service;

/// <summary>A pack of currency that the platform's store sells. The bonus comes on top of the amount.</summary>
[WireArray]
public sealed record StoreProduct(
    int Id, AssetGroup Group, string? Title, string? Desc, string? StoreProductId, string? Price, int Amount, int Bonus, bool Featured);

/// <summary>An exchange of one currency for another; the members with <c>Ex</c> are the price.</summary>
public sealed record ExchangeEntry(
    int AssetId, AssetGroup AssetGroupId, int AssetNum, AssetGroup ExAssetGroupId, int ExAssetNum, string? Title, string? Desc);

/// <summary>A choice within a story that is paid for; <c>Extra</c> is not used.</summary>
[WireArray]
public sealed record LocalProduct(
    int Id, string? Key, int Extra, int DramaId, int EpisodeId, int ChapterId, int RubyPrice, int TicketPrice, int PurchasedCount);

public sealed record ShopListsReply(
    [WireKey(ApiCodes.StoreProducts)] IReadOnlyList<StoreProduct?>? StoreProducts,
    [WireKey(ApiCodes.Exchanges)] IReadOnlyList<ExchangeEntry?>? Exchanges);

public sealed record LocalPurchaseReply(
    [WireKey(ApiCodes.UserStatus)] UserStatus? Status, [WireKey(ApiCodes.LocalProducts)] IReadOnlyList<LocalProduct?>? LocalProducts);

/// <summary>The answer to <see cref="ApiClient.CompletePurchase"/>, whatever the service puts into it.</summary>
[WireArray]
public sealed record PurchaseCompleteResponse;

/// <summary>Names the store transactions that the service has credited.</summary>
public sealed record PurchaseReply(
    [WireKey(ApiCodes.Purchase)] IReadOnlyList<string?>? TransactionIds, [WireKey(ApiCodes.UserStatus)] UserStatus? Status);

public sealed record PurchaseReceiptReply(
    [WireKey(ApiCodes.PurchaseReceipt)] IReadOnlyList<string?>? TransactionIds, [WireKey(ApiCodes.UserStatus)] UserStatus? Status);
