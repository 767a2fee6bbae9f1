namespace Storvane.App;

/// <summary>What balances and prices are counted in, in the order in which the service numbers them.</summary>
public enum Currency
{
    Ruby,
    Ticket,
    Point,
}
