using Storvane.App.Tests.Menu;
using Storvane.Host;
using Storvane.Player;
using Storvane.Samples.Story;
using Storvane.Tests;

namespace Storvane.App.Tests.Shop;

/// <summary>
/// A reader in the shop, with a service and a test store that both remember earlier purchases. Each customer is a new start of the program.
/// </summary>
internal sealed class Customer : IDisposable
{
    private readonly MenuStage _stage = new();
    private readonly LoadingUI _loading = new(new CachedWebProvider());
    private readonly StandInLayer _cards = new();
    private readonly Hand _hand;

    /// <param name="wrap">Puts something between the reader and the test store.</param>
    public Customer(Town town, Func<IPlatformStore, IPlatformStore>? wrap = null)
    {
        _hand = new Hand(_stage.View, _loading, _cards);
        _loading.ShowStory();
        var machine = town.Start(
            settings: new() { ["AttributionDevKey"] = "key" }, outside: new OutsideServices { Attribution = new TestAttribution() });
        StoreFile = Path.Combine(machine.Folders.Data, "test-store.json");
        IPlatformStore store = new TestStore(_cards, machine.Folders.Data);
        var settings = new DeploymentSettings(new Settings(new Dictionary<string, string>()));
        var crash = new CrashReportMetadata(new CrashLog(machine.Folders.Data));
        var ads = new AdService(new OutsideServices(), settings, "", new FrameLoop(), crash);
        var shop = new ShopSetup(machine.Client, _stage.Menu, _loading, wrap?.Invoke(store) ?? store, ads, machine.Analytics, Apply);
        var login = machine.SignIn();
        WaitUntil(() => login.IsCompleted);
        Apply(login.Result.Status);
        var opened = shop.Open();
        WaitUntil(() => opened.IsCompleted);
    }

    public string StoreFile { get; }

    /// <summary>The purchases that aren't over for the store.</summary>
    public string Pending => new Preferences(StoreFile).GetText("pending", "{}");

    public UserStatusView Has => _stage.Menu.LastStatus!;

    /// <summary>The note that shows now.</summary>
    public string Note => string.Join(
        ' ', _loading.All<NoteUI>().Single().All<Label>().Where(label => label.IsShown).Select(label => label.Text));

    /// <summary>
    /// Clicks twice on what costs this, as many do everywhere, answers the store if it asks, and gives what the reader is told at the end.
    /// </summary>
    public string Buy(ShopTab tab, string price, int answer = 0)
    {
        _ = _stage.Menu.ShowShop(tab);
        WaitUntil(() => _stage.View.Shop.Visible);
        var item = _stage.View.Shop.All<ShopItemUI>().Last(item => item.All<Label>().Any(label => label.Text == price));
        _hand.Tap(item);
        _hand.TapAtOnce(item.Box.MidX, item.Box.MidY);
        WaitUntil(() => _cards.HasModals || _stage.View.Modal.HasModals);
        if (_cards.HasModals)
            _cards.All<Button>().ElementAt(answer).Clicked!();
        WaitUntil(() => _stage.View.Modal.HasModals);
        var told = _stage.View.Modal.All<Dialog>().Last().Message.Text;
        _stage.View.Modal.CloseTopmost();
        return told;
    }

    /// <summary>Presses "Try again" as soon as the program offers it.</summary>
    public void WaitUntil(Func<bool> condition) => Patience.Until(() =>
    {
        _stage.Thread.Continue();
        _hand.Do(new Input());
        _loading.All<Dialog>().LastOrDefault(dialog => dialog.IsShown)?.All<Button>().Last().Clicked!();
        return condition();
    });

    public void Dispose() => _stage.Dispose();

    private void Apply(UserStatusView? status) => _ = _stage.Menu.UpdateUserStatus(status!);
}
