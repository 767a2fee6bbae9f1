using Storvane.Service;
using Xunit;

namespace Storvane.App.Tests;

public sealed class PaymentTests
{
    /// <summary>The reader had 3 tickets and 100 points.</summary>
    [Theory]
    [InlineData("ticket", 2, 100, false, true)]
    [InlineData("ticket", 3, 100, false, false)]
    [InlineData("ticket", 3, 40, false, false)] // another machine has spent points
    [InlineData("ticket", 3, 100, true, true)] // a free ticket may have come meanwhile
    [InlineData("points", 2, 100, true, false)]
    [InlineData("points", 4, 40, false, true)]
    [InlineData("nothing", 3, 100, false, false)]
    public void TheBalancesTellWhetherItWasPaid(string price, int tickets, int points, bool ticketWasDue, bool isPaid)
    {
        var nextTicket = DateTimeOffset.UtcNow.AddMinutes(ticketWasDue ? -1 : 1).ToUnixTimeSeconds();
        var before = new UserStatus(100, 3, 5, 1, (int)nextTicket, 0, null, null);
        var payment = Payment.For("wish", before, (0, price == "ticket" ? 1 : 0, price == "points" ? 60 : 0), null);
        Assert.Equal(isPaid, payment.HasPrice && payment.IsPaid(before with { Ticket = tickets, Point = points }));
    }
}
