using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>Fills the shop with what the service offers, and lets the reader buy and exchange.</summary>
public sealed class ShopSetup(
    GameClient client,
    MenuController menu,
    LoadingUI loading,
    IPlatformStore? store,
    AdService ads,
    AnalyticsService analytics,
    Action<UserStatusView?> applyStatus)
{
    /// <summary>A store may be slow, but only those who want to see the shop wait for it.</summary>
    private static readonly TimeSpan PatienceAtStart = TimeSpan.FromSeconds(3), PatienceInShop = TimeSpan.FromSeconds(30);

    private static readonly Dictionary<Currency, string> Units =
        new() { [Currency.Ruby] = "ruby", [Currency.Ticket] = "ticket", [Currency.Point] = "pt" };

    /// <summary>The receipts that have been reported to advertising and statistics. A store may deliver a purchase twice.</summary>
    private readonly HashSet<string> _reported = [];

    /// <summary>If the store can't be opened, the program starts without it and tries again when the reader opens the shop.</summary>
    public Task Open() => Open(PatienceAtStart);

    private async Task Open(TimeSpan patience)
    {
        try
        {
            var bought = store is null ? [] : await OpenStore(store, patience);
            menu.SetShopItems([.. bought, .. client.GetExchangeProducts().Select(MakeItem)], retry: null);
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            Log.Error($"failed to init purchasing: {error.Message}");
            menu.SetShopItems(null, retry: () => loading.Busy(() => Open(PatienceInShop)));
        }
    }

    private async Task<IReadOnlyList<ShopItem>> OpenStore(IPlatformStore store, TimeSpan patience)
    {
        var products = client.GetShopProducts();
        var purchases = new PurchaseService(store, HandOut, purchase => MainThread.LetRun(FinishEarlier(purchase)));
        var known = await purchases.Start([.. products.Select(product => product.ProductId).OfType<string>()], patience);
        return
        [
            .. from product in products
               let sold = known.FirstOrDefault(sold => sold.Id == product.ProductId)
               where sold is { IsAvailable: true }
               select new ShopItem(
                   product.Currency == Currency.Ruby ? ShopTab.Ruby : ShopTab.Ticket,
                   product.Currency,
                   sold.PriceText,
                   product.Amount + product.Bonus,
                   product.Featured,
                   () => MainThread.LetRun(Buy(purchases, sold.Id))),
        ];
    }

    private ShopItem MakeItem(ExchangeProduct offer) => new(
        ShopTab.Exchange,
        offer.Currency,
        $"{offer.Price} {Units.GetValueOrDefault(offer.PriceCurrency)}",
        offer.Amount,
        Featured: false,
        () => MainThread.LetRun(Exchange(offer)));

    /// <summary>The service credits a receipt once, however often it is sent.</summary>
    private async Task HandOut(PlatformProduct product) =>
        applyStatus((await client.RequestPurchase(product.Receipt ?? "", product.CurrencyCode, product.Price)).Status);

    private Task Buy(PurchaseService purchases, string productId) =>
        TellEnd(async () => Report(await purchases.Purchase(productId)), "PURCHASE_COMPLETE", "PURCHASE_FAILED");

    /// <summary>Tells the reader of something that they paid for in an earlier run and that has been credited now.</summary>
    private async Task FinishEarlier(Task<PlatformProduct> purchase)
    {
        try
        {
            var product = await purchase;
            Report(product);
            loading.ShowNote(product.Title, new LocalizedText("PURCHASE_COMPLETE"));
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            Log.Warn($"An earlier purchase can't be credited before the next start: {error.Message}");
        }
    }

    private void Report(PlatformProduct product)
    {
        if (product.Receipt is { } receipt && !_reported.Add(receipt))
            return;
        ads.TrackPurchase(product.Id, product.CurrencyCode, (double)product.Price);
        analytics.SendPurchase(product);
    }

    private async Task Exchange(ExchangeProduct offer)
    {
        // Only points are counted here; whether there are enough tickets or rubies is for the service to say.
        if (offer.PriceCurrency != Currency.Point || menu.CheckRequiredAssets(0, 0, offer.Price))
            await TellEnd(async () => applyStatus(await client.RequestExchange(offer.Id)), "EXCHANGE_COMPLETE", "EXCHANGE_FAILED");
    }

    private async Task TellEnd(Func<Task> work, string successKey, string failureKey)
    {
        var message = successKey;
        try
        {
            await loading.Busy(work);
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            Log.Warn($"{failureKey}: {error.Message}");
            message = failureKey;
        }
        await menu.ShowMessage(null, new LocalizedText(message));
    }
}
