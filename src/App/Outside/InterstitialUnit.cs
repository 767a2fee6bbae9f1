using Storvane.Host;

namespace Storvane.App;

/// <summary>Keeps the next page of an advertising network loaded, and tries again later while there is none.</summary>
internal sealed class InterstitialUnit(IInterstitialNetwork network, string adUnit, FrameLoop loop)
{
    private const double SecondsToNextTry = 600;

    private IInterstitial? _page;

    public bool IsReady => _page is { IsLoaded: true };

    public async Task Prepare()
    {
        var page = network.Create(adUnit);
        while (!await page.Load())
        {
            page.Dispose();
            await loop.Delay(SecondsToNextTry);
            page = network.Create(adUnit);
        }
        _page = page;
    }

    /// <summary>Ends when the page has been closed. The reader earns the reward if the network pays for the view.</summary>
    public async Task<AdEnd> Show()
    {
        var (page, paid, gone) = (_page!, false, new TaskCompletionSource<bool>());
        page.Show(what =>
        {
            if (what == InterstitialEvent.Paid)
                paid = true;
            else
                gone.TrySetResult(what == InterstitialEvent.Closed);
        });
        if (!await gone.Task)
            return AdEnd.Failed;
        _page = null;
        page.Dispose();
        MainThread.LetRun(Prepare());
        return paid ? AdEnd.Rewarded : AdEnd.Left;
    }
}
