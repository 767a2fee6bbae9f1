using Storvane.Host;

namespace Storvane.App;

/// <summary>
/// Buys from the platform's store. A purchase is only over there once its goods have been handed out: until then the store keeps
/// it and offers it again, at the latest when it opens the next time.
/// </summary>
/// <param name="handOut">Gives the reader what they have paid for; when it fails, the purchase stays with the store.</param>
/// <param name="onEarlier">Called for each purchase that nobody waits for any more, such as one of an earlier run.</param>
public sealed class PurchaseService(
    IPlatformStore store, Func<PlatformProduct, Task> handOut, Action<Task<PlatformProduct>> onEarlier) : IPlatformStoreListener
{
    private readonly Dictionary<string, TaskCompletionSource<PlatformProduct>> _buyers = [];
    private IReadOnlyList<PlatformProduct>? _products;

    /// <summary>Opens the store for these products and tells the ones that it knows.</summary>
    /// <param name="patience">How long its answer may take.</param>
    /// <exception cref="PlatformStoreException">It can't be opened.</exception>
    /// <exception cref="TimeoutException">It doesn't answer.</exception>
    public async Task<IReadOnlyList<PlatformProduct>> Start(IReadOnlyList<string> productIds, TimeSpan patience) =>
        _products = await store.Initialize(productIds, this).WaitAsync(patience);

    /// <summary>Ends when the reader has what they bought; gives it with its receipt.</summary>
    /// <exception cref="PlatformStoreException">Nothing was bought.</exception>
    public async Task<PlatformProduct> Purchase(string? productId)
    {
        if (productId is null)
            throw new PlatformStoreException("productId is null");
        if (_products is null)
            throw new PlatformStoreException("Not yet initialized");
        var product = _products.FirstOrDefault(product => product.Id == productId) ?? throw new PlatformStoreException("Product not found");
        if (!product.IsAvailable)
            throw new PlatformStoreException("Product not available to purchase");
        var buyer = _buyers[productId] = new TaskCompletionSource<PlatformProduct>();
        store.Purchase(product);
        return await Finish(await buyer.Task);
    }

    void IPlatformStoreListener.OnPurchased(PlatformProduct product)
    {
        if (_buyers.Remove(product.Id, out var buyer))
            buyer.SetResult(product);
        else
            onEarlier(Finish(product));
    }

    void IPlatformStoreListener.OnPurchaseFailed(PlatformProduct product, PurchaseFailure reason)
    {
        // The store has seen this purchase before. The service knows whether it still has to be credited.
        if (reason == PurchaseFailure.DuplicateTransaction)
            ((IPlatformStoreListener)this).OnPurchased(product);
        else if (_buyers.Remove(product.Id, out var buyer))
            buyer.SetException(new PlatformStoreException(reason.ToString()));
        else
            Log.Warn($"An earlier purchase of {product.Id} came to nothing: {reason}");
    }

    private async Task<PlatformProduct> Finish(PlatformProduct product)
    {
        await handOut(product);
        store.Confirm(product);
        return product;
    }
}
