using System.Globalization;
using System.Net;
using Storvane.Service;

namespace Storvane.App;

public sealed partial class GameClient
{
    /// <summary>Which group of applications this one belongs to. Each group has its own web pages and texts.</summary>
    private string Line =>
        _packageName.StartsWith("Zelvar", StringComparison.Ordinal) ? "Bl" : _dramaSex == DramaSex.Male ? "Male" : "Female";

    /// <summary>The banners for other applications, as the login said.</summary>
    public IReadOnlyList<AdBanner> GetAdBanners() =>
    [
        .. from banner in _banners
           where banner.PackageName != _packageName
           select new AdBanner(banner.Url, banner.Image, banner.PackageName, banner.Weight, Placements(banner.At)),
    ];

    /// <summary>The addresses that the menu may offer in the chosen language.</summary>
    public SocialLinks GetSocialUrls()
    {
        string? Link(string name) => _settings.Link(Line, name);
        return new SocialLinks
        {
            AppListUrl = AppListUrl(),
            SocialPageUrl = Link(nameof(SocialLinks.SocialPageUrl)),
            SocialPageAppLink = Link(nameof(SocialLinks.SocialPageAppLink)),
            InstagramUrl = Link(nameof(SocialLinks.InstagramUrl)),
            InstagramAppLink = Link(nameof(SocialLinks.InstagramAppLink)),
            TwitterUrl = Link(nameof(SocialLinks.TwitterUrl)),
            TwitterAppLink = Link(nameof(SocialLinks.TwitterAppLink)),
            VkUrl = LanguageName.IsRussian(_language) ? _settings.VkUrl : null,
            StoreUrl = _settings.StorePageAddress is { Length: > 0 } store ? store + _packageName : null,
        };
    }

    private static IReadOnlyList<BannerPlacement> Placements(IReadOnlyList<string?>? names) =>
    [
        .. Enum.GetValues<BannerPlacement>().Where(placement =>
            placement != BannerPlacement.Other && names?.Contains(placement.ToString().ToLowerInvariant()) == true),
    ];

    private string? AppListUrl()
    {
        if (GetI18NTexts()?.GetValueOrDefault($"APP_LIST_{Line.ToUpperInvariant()}_URL") is not { Length: > 0 } address)
            return null;
        (string Name, string? Value)[] parameters =
            [("appname", _packageName), ("userid", _userId), ("lang", ChosenLanguage?.Id.ToString(CultureInfo.InvariantCulture))];
        return address + string.Concat(
            parameters.Where(entry => entry.Value is not null).Select(entry => $"&{entry.Name}={WebUtility.UrlEncode(entry.Value)}"));
    }
}
