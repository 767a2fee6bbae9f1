using Storvane.Host;
using static Storvane.App.OutsideServices;

namespace Storvane.App;

/// <summary>
/// Advertisements that earn the reader something, whichever network has one, and the offer wall. The application says what
/// the reward is. A network without its own setting is switched off.
/// </summary>
public sealed class AdService
{
    private const string VideoPlacement = "rewardedVideo", WallPlacement = "OfferWall";

    private readonly CrashReportMetadata _crash;
    private readonly Dictionary<AdKind, InterstitialUnit> _pages = [];
    private readonly IRewardedVideo? _video;
    private readonly IOfferWall? _wall;
    private bool _videoLoaded;

    public AdService(OutsideServices outside, DeploymentSettings settings, string userUuid, FrameLoop loop, CrashReportMetadata crash)
    {
        _crash = crash;
        if (settings.OfferWallKey != "" && outside.OfferWall is { } wall)
        {
            _wall = wall;
            wall.Connected += TellReader;
            if (wall.IsConnected)
                TellReader();

            void TellReader() => Tell("The offer wall doesn't take the reader's id", () => wall.SetUserId(userUuid));
        }
        if (settings.NetworkBAppId != "" && outside.Interstitials is { } network)
        {
            AddPages(AdKind.SegmentedInterstitial, settings.SegmentAdUnit);
            AddPages(AdKind.Interstitial, settings.NormalAdUnit);

            void AddPages(AdKind kind, string adUnit)
            {
                if (adUnit == "")
                    return;
                _pages[kind] = new InterstitialUnit(network, adUnit, loop);
                MainThread.LetRun(_pages[kind].Prepare());
            }
        }
        if (settings.NetworkAGameId != "" && outside.RewardedVideo is { IsSupported: true } video)
        {
            _video = video;
            MainThread.LetRun(StartVideo());

            async Task StartVideo()
            {
                await loop.Delay(0);
                if (await video.Initialize(settings.NetworkAGameId))
                    await LoadVideo();
            }
        }
    }

    /// <summary>The reader has paid for something and sees no advertisement that they did not ask for.</summary>
    public bool AdFree { get; set; }

    public bool HasFilms => _video is not null || _pages.Count > 0;

    public bool HasOfferWall => _wall is not null;

    /// <summary>The kind to show next; none while no network has anything.</summary>
    public AdKind GetReadyKind() =>
        IsReady(AdKind.RewardedVideo) ? AdKind.RewardedVideo
        : IsReady(AdKind.Interstitial) ? AdKind.Interstitial
        : AdKind.None;

    public bool IsReady(AdKind kind) =>
        kind == AdKind.RewardedVideo ? _videoLoaded : _pages.TryGetValue(kind, out var pages) && pages.IsReady;

    /// <summary>Shows an advertisement until it is gone.</summary>
    public async Task<AdEnd> Show(AdKind kind) =>
        !IsReady(kind) ? AdEnd.Failed : await Guard<AdEnd>(
            kind switch { AdKind.RewardedVideo => "ua", AdKind.Interstitial => "am", _ => "ams" },
            kind == AdKind.RewardedVideo ? ShowVideo : _pages[kind].Show);

    /// <summary>Shows the offers until the reader closes them; false when there are none to show.</summary>
    public async Task<bool> ShowOfferWall() =>
        _wall is { IsConnected: true } wall && await Guard("tjw", async () =>
        {
            if (!await wall.RequestContent(WallPlacement))
                return false;
            await wall.ShowContent(WallPlacement);
            return true;
        });

    /// <summary>Tells the offer wall what the reader has bought in the store.</summary>
    public void TrackPurchase(string productId, string currencyCode, double price) =>
        Tell("A purchase can't be reported to the offer wall", () => _wall?.TrackPurchase(productId, currencyCode, price));

    /// <summary>Makes sure that there is always an answer: Failed or false when the network throws an exception.</summary>
    private async Task<T> Guard<T>(string crashCode, Func<Task<T>> show) where T : struct
    {
        _crash.SetAd(crashCode);
        try
        {
            return await show();
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            Log.Error("An advertisement failed", error);
            return default;
        }
        finally
        {
            _crash.SetAd(null);
        }
    }

    private async Task LoadVideo() => _videoLoaded = await _video!.Load(VideoPlacement);

    /// <summary>After a failure the network is left alone for the rest of the run.</summary>
    private async Task<AdEnd> ShowVideo()
    {
        _videoLoaded = false;
        var end = await _video!.Show(VideoPlacement);
        if (end != AdEnd.Failed)
            MainThread.LetRun(LoadVideo());
        return end;
    }
}
