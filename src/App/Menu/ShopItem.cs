namespace Storvane.App;

/// <summary>One thing to buy or to exchange, as the shop shows it.</summary>
/// <param name="Price">What it costs, with its currency.</param>
/// <param name="Featured">Asks for the large place above the others.</param>
public sealed record ShopItem(ShopTab Tab, Currency Gives, string Price, int Amount, bool Featured, Action OnClick);

/// <summary>A page of the shop.</summary>
public enum ShopTab
{
    Ruby,
    Ticket,
    Exchange,
}
