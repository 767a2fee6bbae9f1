namespace Storvane.App;

/// <summary>A pack of currency that the store sells for money.</summary>
/// <param name="ProductId">The store's name for it.</param>
/// <param name="Bonus">Comes on top of the amount.</param>
/// <param name="PriceText">To be shown until the store tells its own price.</param>
public sealed record ShopProduct(
    string? ProductId, Currency Currency, int Amount, int Bonus, string? Title, string? Description, string? PriceText, bool Featured);

/// <summary>An exchange of one currency for another.</summary>
/// <param name="Id">What <see cref="GameClient.RequestExchange"/> takes.</param>
public sealed record ExchangeProduct(
    string Id, Currency Currency, int Amount, Currency PriceCurrency, int Price, string? Title, string? Description);
