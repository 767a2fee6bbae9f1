namespace Storvane.App;

/// <summary>Addresses that the menu may offer. Null ones have no button; those called AppLink open another application.</summary>
public sealed record SocialLinks
{
    /// <summary>More stories of the same maker.</summary>
    public string? AppListUrl { get; init; }

    public string? SocialPageUrl { get; init; }
    public string? SocialPageAppLink { get; init; }
    public string? InstagramUrl { get; init; }
    public string? InstagramAppLink { get; init; }
    public string? TwitterUrl { get; init; }
    public string? TwitterAppLink { get; init; }
    public string? VkUrl { get; init; }

    /// <summary>This application in the store.</summary>
    public string? StoreUrl { get; init; }

    /// <summary>The social network that readers of this language use most.</summary>
    public string? PrimaryPageUrl => VkUrl ?? SocialPageUrl;
}
