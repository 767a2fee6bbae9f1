namespace Storvane.App;

/// <summary>A page of offers that earn currency. It connects by itself, sooner or later.</summary>
public interface IOfferWall
{
    bool IsConnected { get; }

    /// <summary>Told when it has connected.</summary>
    event Action? Connected;

    /// <summary>Whom the rewards are for.</summary>
    void SetUserId(string userId);

    /// <summary>False when it has nothing to offer now or can't be asked.</summary>
    Task<bool> RequestContent(string placement);

    /// <summary>Shows what was requested; ends when the reader has closed it.</summary>
    Task ShowContent(string placement);

    void TrackPurchase(string productId, string currencyCode, double price);
}
