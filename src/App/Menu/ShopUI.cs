using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>
/// The shop: what can be bought and exchanged, on three tabs. It knows nothing of stores; a tap runs the item's own action.
/// </summary>
public sealed class ShopUI : MenuSheet
{
    private static readonly ButtonLook Chosen = new(new Surface(Theme.Slate, Theme.Touch), Theme.Paper);

    private readonly Dictionary<ShopTab, Button> _tabs = [];
    private readonly Column _items = new() { Gap = Theme.Step };
    private readonly ScrollView _scroll;
    private readonly Grid _earnPoints = new() { Padding = new Edges(Theme.Step, 0) };
    private readonly Label _points = new("", Theme.Body) { Vertical = Align.Center };
    private readonly Button _earn = LocalizedText.Button("SHOP_EARN_POINTS", ButtonLook.Plain, null);
    private readonly Label _nothing = new("SHOP_EMPTY", Theme.Small with { Align = TextAlign.Center });
    private IReadOnlyList<ShopItem> _products = [];
    private int _balance;

    public ShopUI() : base("MENU_SHOP")
    {
        var tabs = new Row { Gap = Theme.Step };
        AddTab(ShopTab.Ruby, "SHOP_TAB_RUBIES");
        AddTab(ShopTab.Ticket, "SHOP_TAB_TICKETS");
        AddTab(ShopTab.Exchange, "SHOP_TAB_EXCHANGE");
        LocalizedText.LocalizeLabel(_nothing);
        _nothing.Margin = new Edges(Theme.Padding);
        _earn.Visible = false;
        var balance = new Overlay { Height = Theme.Touch };
        balance.Add(_points);
        _earnPoints.Add(balance, _earn);
        Add(tabs, _earnPoints, _scroll = new ScrollView(_items) { Grow = 1 });
        SelectTab(ShopTab.Ruby);

        void AddTab(ShopTab tab, string key)
        {
            var button = _tabs[tab] = LocalizedText.Button(key, ButtonLook.Quiet, () => SelectTab(tab));
            (button.Grow, button.Padding) = (1, new Edges(Theme.Step, 0));
            button.Caption!.Style = button.Caption.Style with { Size = Theme.SmallText };
            tabs.Add(button);
        }
    }

    public override string Code => "sh";
    public override bool ShowsRubies => Tab != ShopTab.Ticket;
    public override bool ShowsTickets => Tab != ShopTab.Ruby;

    public ShopTab Tab { get; private set; }

    /// <summary>What the button beside the points does; null hides it.</summary>
    public Action? EarnPoints
    {
        set
        {
            _earn.Clicked = value;
            _earn.Visible = value is not null;
        }
    }

    public int Points
    {
        set
        {
            _balance = value;
            ShowPoints();
        }
    }

    public bool HasProducts => _products is not [];

    public void SetProducts(IReadOnlyList<ShopItem>? products)
    {
        _products = products ?? [];
        SelectTab(Tab);
    }

    /// <summary>Shows a tab's products, and above them the one that is featured: the last that asks for it, or else the first.</summary>
    public void SelectTab(ShopTab tab)
    {
        Tab = tab;
        foreach (var (other, button) in _tabs)
            button.Look = other == tab ? Chosen : ButtonLook.Quiet;
        _earnPoints.Visible = tab == ShopTab.Exchange;
        ShowPoints();
        _items.Clear();
        _scroll.Position = 0;

        var products = _products.Where(product => product.Tab == tab).ToList();
        if (tab != ShopTab.Exchange && (products.LastOrDefault(product => product.Featured) ?? products.FirstOrDefault()) is { } featured)
            _items.Add(ShopItemUI.Large(featured));
        foreach (var (index, product) in products.Index())
            _items.Add(new ShopItemUI(product, place: products.Take(index).Count(other => other.Gives == product.Gives)));
        if (products.Count == 0)
            _items.Add(_nothing);
    }

    /// <summary>The balance and the button below it if the button's caption is too long to stand beside it.</summary>
    private void ShowPoints()
    {
        _points.Text = LocalizedText.Format("SHOP_POINTS", _balance);
        _earnPoints.Narrowest = Math.Max(30 * Theme.Step, _earn.Caption!.UnwrappedWidth + _earn.Padding.Across);
    }
}
