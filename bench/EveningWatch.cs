using System.Diagnostics;
using System.Text.Json;
using System.Text.RegularExpressions;
using Storvane.App;
using Storvane.Host;
using Storvane.Player;
using Storvane.Tests;

namespace Storvane.Bench;

/// <summary>Checks that the screen still changes, that the story goes on and that the menu shows the right balances.</summary>
internal sealed partial class EveningWatch(AppWindow application, Folders folders, Action<string> complain)
{
    /// <summary>Longer than the application waits for a silent service.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(2);

    /// <summary>Generous, because a random reader finds back from the menu only by luck, and may have to wait for a ticket.</summary>
    private const int MostActsOnAPage = 400;
    private static readonly TimeSpan LongestOnAPage = TimeSpan.FromMinutes(4);

    private readonly GameUIView _story = application.Player.Controls.All<GameUIView>().Single();
    private readonly MenuUI _menu = application.Player.Controls.All<MenuUI>().Single();
    private readonly LoadingUI _loading = application.Player.Controls.All<LoadingUI>().Single();
    private readonly Jackpot _jackpot = application.Player.Controls.All<Jackpot>().Single();
    private readonly Stopwatch _sameScreen = Stopwatch.StartNew(), _samePage = Stopwatch.StartNew();
    private readonly Stopwatch _wrongBalances = Stopwatch.StartNew();
    private string _screen = "", _page = "";
    private int _actsOnPage;

    /// <summary>
    /// The page's text once it is complete and waits for the reader; null before, and while something covers the story, an answer is
    /// awaited or the next page is being prepared. The questions of a talk aren't compared, because a talk that was left begins anew.
    /// </summary>
    public string? Page =>
        _actsOnPage > 0 && Screen == "story" && !_loading.IsBusy && !application.Player.Engine.IsPreparing
        && _story.TextBox is { IsReady: true, IsTextComplete: true, Visible: true, SubmitHandler: null }
            ? _page : null;

    /// <summary>Whether the story asks something without any text, as at a chapter's end: then there is no page.</summary>
    public bool AsksWithoutPage => _story.Modals.HasModals && !_story.TextBox.Visible;

    /// <summary>The name of what is in front.</summary>
    public string Screen =>
        _loading.Curtain.Visible ? "loading"
        : _jackpot.IsShown ? "jackpot"
        : _menu.Shop.IsShown ? "shop"
        : _menu.Settings.IsShown ? "settings"
        : _menu.Seasons.IsShown ? "seasons"
        : _menu.MainMenu.IsShown ? "menu"
        : _story.Backlog.IsShown ? "backlog"
        : "story";

    /// <summary>To be called after each act; false at a dead end.</summary>
    public bool Look()
    {
        CompareBalances();
        // Without digits, because a running countdown alone doesn't mean that the application still responds.
        var screen = Digits().Replace(Words(application.Player.Controls), "");
        if (screen != _screen)
            _sameScreen.Restart();
        var page = Words(_story);
        _actsOnPage = page == _page && Screen != "loading" ? _actsOnPage + 1 : 0;
        if (_actsOnPage == 0)
            _samePage.Restart();
        (_screen, _page) = (screen, page);

        if (_sameScreen.Elapsed < Patience && (_actsOnPage < MostActsOnAPage || _samePage.Elapsed < LongestOnAPage))
            return true;
        complain($"Dead end in {Screen}, {_actsOnPage} acts on one page: {screen.ReplaceLineEndings(" | ")}");
        return false;
    }

    /// <summary>Compares the menu's balances with the service's. The menu may be a little behind.</summary>
    private void CompareBalances()
    {
        var shown = _menu.Balances.All<Label>().Take(2).Select(label => label.Text);
        var real = Balances();
        if (real is null || Screen == "loading" || shown.SequenceEqual(real))
            _wrongBalances.Restart();
        if (_wrongBalances.Elapsed < Patience)
            return;
        complain($"The menu shows {string.Join(", ", shown)} rubies and tickets, but there are {string.Join(", ", real!)}");
        _wrongBalances.Restart();
    }

    private string[]? Balances()
    {
        var file = Path.Combine(folders.Data, "service.json");
        if (!File.Exists(file))
            return null;
        using var accounts = JsonDocument.Parse(File.ReadAllBytes(file));
        return accounts.RootElement.EnumerateObject().Select(account => account.Value.GetProperty("Balances"))
            .Select(balances => new[] { $"{balances.GetProperty("Ruby")}", $"{balances.GetProperty("Ticket")}" }).FirstOrDefault();
    }

    private static string Words(Control place) =>
        string.Join('\n', place.All<Label>().Where(label => label.IsShown && label.Text.Length > 0).Select(label => label.Text));

    [GeneratedRegex(@"\d")]
    private static partial Regex Digits();
}
