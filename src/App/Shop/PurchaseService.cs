using Storvane.Host;

namespace Storvane.App;

/// <summary>
/// Buys from the platform's store. A purchase is only over there once its goods have been handed out: until then the store keeps
/// it and offers it again, also at the next start.
/// </summary>
/// <param name="handOut">Gives the reader what they have paid for.</param>
/// <param name="onSold">Told once the purchase is over.</param>
public sealed class PurchaseService(
    IPlatformStore store, FrameLoop loop, Func<PlatformProduct, Task> handOut, Action<PlatformProduct> onSold) : IPlatformStoreListener
{
    private const double SecondsToStart = 3;

    private readonly Dictionary<string, TaskCompletionSource> _waiting = [];
    private IReadOnlyList<PlatformProduct>? _products;

    /// <summary>Opens the store for these products and tells the ones that it knows.</summary>
    /// <exception cref="PlatformStoreException">It can't be opened.</exception>
    public async Task<IReadOnlyList<PlatformProduct>> Start(IReadOnlyList<string> productIds)
    {
        using var opened = new CancellationTokenSource();
        var start = store.Initialize(productIds, this);
        if (await Task.WhenAny(start, loop.Delay(SecondsToStart, opened.Token)) != start)
            throw new PlatformStoreException("the store doesn't answer");
        await opened.CancelAsync();
        return _products = await start;
    }

    /// <summary>Ends when the reader has what they bought.</summary>
    /// <exception cref="PlatformStoreException">Nothing was bought, or the goods come later.</exception>
    public Task Purchase(string? productId)
    {
        if (productId is null)
            throw new PlatformStoreException("productId is null");
        if (_products is null)
            throw new PlatformStoreException("Not yet initialized");
        var product = _products.FirstOrDefault(product => product.Id == productId) ?? throw new PlatformStoreException("Product not found");
        if (!product.IsAvailable)
            throw new PlatformStoreException("Product not available to purchase");
        var end = _waiting[productId] = new TaskCompletionSource();
        store.Purchase(product);
        return end.Task;
    }

    void IPlatformStoreListener.OnPurchased(PlatformProduct product) => MainThread.LetRun(Finish(product));

    void IPlatformStoreListener.OnPurchaseFailed(PlatformProduct product, PurchaseFailure reason)
    {
        // Whether a purchase that the store has seen before was paid for is the service's to say.
        if (reason == PurchaseFailure.DuplicateTransaction)
            MainThread.LetRun(Finish(product));
        else
            Answer(product, new PlatformStoreException(reason.ToString()));
    }

    private async Task Finish(PlatformProduct product)
    {
        try
        {
            await handOut(product);
        }
        catch (Exception error)
        {
            Log.Warn($"{product.Id} was bought, but its goods have to wait: {error.Message}");
            Answer(product, new PlatformStoreException(error.Message));
            return;
        }
        store.Confirm(product);
        Answer(product, null);
        onSold(product);
    }

    private void Answer(PlatformProduct product, Exception? failure)
    {
        if (!_waiting.Remove(product.Id, out var end))
            return;
        if (failure is null)
            end.SetResult();
        else
            end.SetException(failure);
    }
}
