namespace Storvane.App;

/// <summary>The social network through which some readers find the program.</summary>
public interface ISocialNetwork
{
    bool IsInitialized { get; }

    Task Initialize(string applicationId);

    /// <summary>The program has been opened.</summary>
    void ReportActivation();

    /// <summary>The link that led to the installation; null without one.</summary>
    Task<string?> GetDeferredLink();

    void LogPurchase(float price, string currencyCode);
}
