using Storvane.App;
using Storvane.Host;

namespace Storvane.Samples.Story;

/// <summary>Stands in for a service that learns which advertisement brought a reader. It only writes into the log.</summary>
internal sealed class TestAttribution : IAttribution
{
    public void Start(string developerKey, string applicationId, string storeName) =>
        Log.Info($"Attribution: {applicationId} from {storeName}");

    public void SendEvent(string name, IReadOnlyDictionary<string, string> parameters) =>
        Log.Info($"Attribution: {name} {string.Join(", ", parameters.Select(entry => $"{entry.Key}={entry.Value}"))}");

    public void ReportVerifiedPurchase(string publicKey, string signature, string purchaseData, string price, string currencyCode) =>
        Log.Info($"Attribution: a purchase for {price} {currencyCode}");

    public string? GetReferrer() => null;
}

/// <summary>Stands in for a social network. It only writes into the log.</summary>
internal sealed class TestSocialNetwork : ISocialNetwork
{
    public bool IsInitialized { get; private set; }

    public Task Initialize(string applicationId)
    {
        IsInitialized = true;
        return Task.CompletedTask;
    }

    public void ReportActivation() => Log.Info("Social network: opened");

    public Task<string?> GetDeferredLink() => Task.FromResult<string?>(null);

    public void LogPurchase(float price, string currencyCode) => Log.Info("Social network: a purchase");
}

/// <summary>Stands in for the platform's accounts for players: nobody has one here.</summary>
internal sealed class TestGamesServices : IGamesServices
{
    public string? PlayerId => null;

    public void Activate() { }

    public Task<bool> Authenticate() => Task.FromResult(false);
}
