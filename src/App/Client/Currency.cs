namespace Storvane.App;

/// <summary>What balances and prices are counted in; screens keep their pictures in this order.</summary>
public enum Currency
{
    Ruby,
    Ticket,
    Point,
}
