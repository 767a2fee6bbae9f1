namespace Storvane.App;

/// <summary>
/// The store that takes real money. A purchase stays pending there until it is confirmed, also over a restart,
/// and is then offered again.
/// </summary>
public interface IPlatformStore
{
    /// <summary>Opens the store for these products, all of which can be bought again and again, and tells the ones it knows.</summary>
    /// <exception cref="PlatformStoreException">The store can't be opened; the message is its reason.</exception>
    Task<IReadOnlyList<PlatformProduct>> Initialize(IReadOnlyList<string> productIds, IPlatformStoreListener listener);

    /// <summary>Begins a purchase; its end is told to the listener.</summary>
    void Purchase(PlatformProduct product);

    /// <summary>The goods have been handed out, and the purchase is over.</summary>
    void Confirm(PlatformProduct product);
}

/// <summary>Told how purchases end, also those that were begun in an earlier run.</summary>
public interface IPlatformStoreListener
{
    void OnPurchased(PlatformProduct product);

    void OnPurchaseFailed(PlatformProduct product, PurchaseFailure reason);
}

/// <param name="Id">The store's own name for it.</param>
/// <param name="PriceText">The price as the reader's country writes it.</param>
/// <param name="Receipt">What proves a purchase to the service; none before one.</param>
public sealed record PlatformProduct(
    string Id, string Title, bool IsAvailable, string PriceText, string CurrencyCode, decimal Price, string? Receipt = null);

public enum PurchaseFailure
{
    Unknown,
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
}

public sealed class PlatformStoreException(string reason) : Exception(reason);
