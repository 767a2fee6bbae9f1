namespace Storvane.App;

/// <summary>A picture that recommends another application, and the moments at which it may show.</summary>
/// <param name="Weight">How likely it is to be chosen, compared with the others.</param>
public sealed record AdBanner(string? Url, string? Image, string? PackageName, int Weight, IReadOnlyList<BannerPlacement> Placements);

/// <summary>A moment for a banner; in lower case it is also its name in the statistics.</summary>
public enum BannerPlacement
{
    Launch,
    Start,
    Menu,
    Back,
    Slot,

    /// <summary>Any other moment. No banner is made for it, and it has no name in the statistics.</summary>
    Other,
}
