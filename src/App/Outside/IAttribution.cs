namespace Storvane.App;

/// <summary>A service that finds out which advertisement led to an installation, and tells the advertiser what the reader does.</summary>
public interface IAttribution
{
    /// <param name="storeName">The store that the program came from.</param>
    void Start(string developerKey, string applicationId, string storeName);

    void SendEvent(string name, IReadOnlyDictionary<string, string> parameters);

    /// <summary>Reports a purchase that the store itself has signed.</summary>
    void ReportVerifiedPurchase(string publicKey, string signature, string purchaseData, string price, string currencyCode);

    /// <summary>What led to the installation; null while it isn't known.</summary>
    string? GetReferrer();
}
