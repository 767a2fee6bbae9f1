using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>Fills the shop with what the service offers, and lets the reader buy and exchange.</summary>
public sealed class ShopSetup(
    GameClient client,
    MenuController menu,
    LoadingUI loading,
    FrameLoop loop,
    IPlatformStore? store,
    AdService ads,
    AnalyticsService analytics,
    Action<UserStatusView?> applyStatus)
{
    private static readonly Dictionary<Currency, string> Units =
        new() { [Currency.Ruby] = "ruby", [Currency.Ticket] = "ticket", [Currency.Point] = "pt" };

    /// <summary>A store that can't be opened holds nothing up: it is tried again when the reader wants to see the shop.</summary>
    public async Task Open()
    {
        try
        {
            var products = client.GetShopProducts();
            var bought = store is null ? [] : await OpenStore(store, products);
            menu.SetShopItems([.. bought, .. client.GetExchangeProducts().Select(MakeItem)], retry: null);
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            Log.Error($"failed to init purchasing: {error.Message}");
            menu.SetShopItems(null, retry: () => loading.Busy(Open));
        }
    }

    private async Task<IReadOnlyList<ShopItem>> OpenStore(IPlatformStore store, IReadOnlyList<ShopProduct> products)
    {
        var purchases = new PurchaseService(store, loop, HandOut, ReportSale);
        var known = await purchases.Start([.. products.Select(product => product.ProductId).OfType<string>()]);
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
                   () => MainThread.LetRun(Buy(purchases, product))),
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

    private void ReportSale(PlatformProduct product)
    {
        ads.TrackPurchase(product.Id, product.CurrencyCode, (double)product.Price);
        analytics.SendPurchase(product);
    }

    private async Task Buy(PurchaseService purchases, ShopProduct product) =>
        await TellEnd(() => purchases.Purchase(product.ProductId), "PURCHASE_COMPLETE", "PURCHASE_FAILED");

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
