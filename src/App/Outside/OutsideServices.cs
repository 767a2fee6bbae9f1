using Storvane.Host;

namespace Storvane.App;

/// <summary>
/// The services that are not ours. Each may be missing: the application is whole without it, only smaller.
/// All of them answer on the main thread.
/// </summary>
public sealed record OutsideServices
{
    public IPlatformStore? Store { get; init; }
    public IRewardedVideo? RewardedVideo { get; init; }
    public IInterstitialNetwork? Interstitials { get; init; }
    public IOfferWall? OfferWall { get; init; }
    public IAttribution? Attribution { get; init; }
    public ISocialNetwork? SocialNetwork { get; init; }
    public IGamesServices? GamesServices { get; init; }

    /// <summary>
    /// Calls one of them. An exception is only logged, so that it can't hold up the application, and without its message, which may have
    /// private data.
    /// </summary>
    internal static bool Tell(string failure, Action tell)
    {
        try
        {
            tell();
            return true;
        }
        catch (Exception error)
        {
            Log.Error($"{failure}: {error.GetType().Name}");
            return false;
        }
    }
}
