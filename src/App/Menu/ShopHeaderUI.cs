using System.Globalization;
using Storvane.Host;

namespace Storvane.App;

/// <summary>The balances of rubies and tickets, and the time until the next free ticket. A tap on a balance opens the shop.</summary>
public sealed class ShopHeaderUI : Row
{
    private readonly Button _rubyPlate;
    private readonly Button _ticketPlate;
    private readonly Label _rubies = Number();
    private readonly Label _tickets = Number();
    private readonly CountdownLabelUI _refill = new(Theme.Small);
    private readonly Overlay _refillRoom = new() { Vertical = Align.Center };

    public ShopHeaderUI()
    {
        Gap = Theme.Step;
        FadeTime = Theme.Gentle;
        _refillRoom.Add(_refill);
        _rubyPlate = Plate(ShopTab.Ruby, Icons.Ruby, _rubies);
        _ticketPlate = Plate(ShopTab.Ticket, Icons.Ticket, _tickets, _refillRoom);
        Add(_rubyPlate, _ticketPlate);
    }

    /// <summary>Called with the page of the shop that sells what the reader tapped on.</summary>
    public Action<ShopTab>? Clicked { get; set; }

    public int Rubies
    {
        set => _rubies.Text = value.ToString(CultureInfo.InvariantCulture);
    }

    public int Tickets
    {
        set => _tickets.Text = value.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>Seconds until the next free ticket; zero or less when none is due.</summary>
    public int RefillTimer
    {
        get => _refill.Timer;
        set => _refill.Timer = value;
    }

    /// <summary>Whether there is room for the time until the next free ticket.</summary>
    public bool ShowsRefill { get; set; } = true;

    /// <summary>Shows either balance, both or none.</summary>
    public void Show(bool rubies, bool tickets)
    {
        Visible = rubies || tickets;
        if (Visible) // otherwise the whole row fades out as it is
            (_rubyPlate.Visible, _ticketPlate.Visible) = (rubies, tickets);
    }

    protected override void Tick(Input input, float seconds)
    {
        _refillRoom.Visible = ShowsRefill && RefillTimer > 0;
        base.Tick(input, seconds);
    }

    private static Label Number() =>
        new("0", Theme.Small with { Color = Theme.Paper, Bold = true }) { Wraps = false, Vertical = Align.Center };

    private Button Plate(ShopTab tab, string icon, params ReadOnlySpan<Control> content)
    {
        var row = new Row { Gap = Theme.Step, Vertical = Align.Center };
        row.Add(new Icon(icon, Theme.Amber, 4 * Theme.Step));
        row.Add(content);
        var plate = new Button(ButtonLook.Glass, () => Clicked?.Invoke(tab));
        (plate.Height, plate.Padding) = (7 * Theme.Step, new Edges(2 * Theme.Step, 0));
        plate.Add(row);
        return plate;
    }
}
