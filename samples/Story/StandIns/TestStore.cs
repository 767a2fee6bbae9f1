/*
 * Plays the part of a platform store with dialogs in place of payments. Initialize must come
 * first, since it keeps the listener through which Purchase reports each outcome. A bought product
 * stays in a file with its receipt until Confirm removes it, and until then Initialize reports it
 * again and Purchase refuses to sell it twice.
 */
using System.Globalization;
using System.Text.Json;
using Storvane.App;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>
/// Stands in for the platform's store and takes no money. As in real stores, a purchase stays pending until it is confirmed, and is
/// reported again at the next start.
/// </summary>
internal sealed class TestStore(StandInLayer cards, string folder) : IPlatformStore
{
    private const string Pending = "pending";

    /// <summary>Everybody pays in dollars here.</summary>
    private static readonly CultureInfo Country = CultureInfo.GetCultureInfo("en-US");

    private readonly Preferences _file = new(Path.Combine(folder, "test-store.json"));
    private IPlatformStoreListener? _listener;

    private static IEnumerable<PlatformProduct> Products => Offers.Packs.Select(pack =>
        new PlatformProduct(pack.Id, new LocalizedText(pack.Title), true, pack.Dollars.ToString("C", Country), "USD", pack.Dollars));

    /// <summary>The receipt of each purchase that isn't over, by product.</summary>
    private Dictionary<string, string> Purchases => JsonSerializer.Deserialize<Dictionary<string, string>>(_file.GetText(Pending, "{}"))!;

    public Task<IReadOnlyList<PlatformProduct>> Initialize(IReadOnlyList<string> productIds, IPlatformStoreListener listener)
    {
        _listener = listener;
        // Open purchases reach the listener before the products are returned, whether or not their
        // ids were asked for. One whose pack is no longer offered is passed over and stays in the
        // file.
        foreach (var (id, receipt) in Purchases)
            if (Products.FirstOrDefault(product => product.Id == id) is { } product)
                listener.OnPurchased(product with { Receipt = receipt });
        return Task.FromResult<IReadOnlyList<PlatformProduct>>([.. Products.Where(product => productIds.Contains(product.Id))]);
    }

    /// <summary>
    /// Returns at the first wait; the result comes only through the listener.
    /// </summary>
    public async void Purchase(PlatformProduct product)
    {
        if (Purchases.TryGetValue(product.Id, out var earlier))
        {
            _listener!.OnPurchaseFailed(product with { Receipt = earlier }, PurchaseFailure.DuplicateTransaction);
            return;
        }
        var question = LocalizedText.Format("TEST_STORE_TEXT", product.Title, product.PriceText);
        // The order matches the cases below. The back key gives the last answer, so it cancels.
        string[] answers =
            [new LocalizedText("TEST_STORE_BUY"), new LocalizedText("TEST_STORE_FAIL"), new LocalizedText("TEST_STORE_CANCEL")];
        switch (await cards.Ask(new LocalizedText("TEST_STORE_TITLE"), question, answers))
        {
            case 0:
                var receipt = MakeReceipt(product);
                // Kept before it is reported: if the listener confirms at once, Confirm must find
                // the entry, or it would be written afterwards and stay pending.
                Keep(purchases => purchases[product.Id] = receipt);
                _listener!.OnPurchased(product with { Receipt = receipt });
                break;
            case 1:
                _listener!.OnPurchaseFailed(product, PurchaseFailure.PaymentDeclined);
                break;
            default:
                _listener!.OnPurchaseFailed(product, PurchaseFailure.UserCancelled);
                break;
        }
    }

    public void Confirm(PlatformProduct product) => Keep(purchases => purchases.Remove(product.Id));

    private void Keep(Action<Dictionary<string, string>> change)
    {
        // Each read of Purchases parses the file's text into a new dictionary, so a change is lost
        // unless this same copy is written back.
        var purchases = Purchases;
        change(purchases);
        _file.Set(Pending, JsonSerializer.Serialize(purchases));
        _file.Save();
    }

    private static string MakeReceipt(PlatformProduct product)
    {
        var transaction = Guid.NewGuid().ToString("N");
        var purchase = JsonSerializer.Serialize(new { orderId = transaction, productId = product.Id });
        // JSON is nested as text: Payload is a string to be parsed again, and so is the json
        // inside it. The transaction's id appears both outside and as the innermost orderId.
        return JsonSerializer.Serialize(new
        {
            Store = "TestStore",
            TransactionID = transaction,
            Payload = JsonSerializer.Serialize(new { json = purchase, signature = "none" }),
        });
    }
}
