namespace Storvane.App;

/// <summary>A network of advertisements that cover the whole screen for a moment.</summary>
public interface IInterstitialNetwork
{
    IInterstitial Create(string adUnit);
}

/// <summary>One page: loaded once, shown once.</summary>
public interface IInterstitial : IDisposable
{
    bool IsLoaded { get; }

    /// <summary>False when there was nothing to load.</summary>
    Task<bool> Load();

    /// <summary>Tells each thing that happens to the page, in order, until it is closed or fails.</summary>
    void Show(Action<InterstitialEvent> onEvent);
}

public enum InterstitialEvent
{
    /// <summary>The network counts the view and pays for it.</summary>
    Paid,
    Closed,
    FailedToShow,
}
