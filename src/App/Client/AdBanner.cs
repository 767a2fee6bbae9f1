namespace Storvane.App;

/// <summary>A picture that recommends another application, and the moments at which it may show.</summary>
/// <param name="Weight">Its chance beside the others.</param>
public sealed record AdBanner(string? Url, string? Image, string? PackageName, int Weight, IReadOnlyList<BannerPlacement> Placements);

/// <summary>A moment for a banner; in lower case it is also its name in the statistics.</summary>
public enum BannerPlacement
{
    Launch,
    Start,
    Menu,
    Back,
    Slot,

    /// <summary>Whatever else the service may call a moment. It has no name in the statistics, and no banner waits for it.</summary>
    Other,
}
