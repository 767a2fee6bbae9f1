using System.Globalization;
using System.Text.Json;
using Storvane.Host;
using static Storvane.App.OutsideServices;

namespace Storvane.App;

public sealed partial class AnalyticsService
{
    private readonly DeploymentSettings _settings;
    private readonly IAttribution? _attribution;
    private readonly ISocialNetwork? _social;
    private string? _referrer;

    /// <summary>The store that the program came from: the fourth part of the application's id, if it has one.</summary>
    private static string StoreName => Device.ApplicationId.Split('.') is [_, _, _, var store, ..] ? store : "googleplay";

    /// <summary>What led to the installation; empty while it isn't known.</summary>
    public string GetReferrer()
    {
        Tell("The referrer can't be read", () => _referrer ??= _attribution?.GetReferrer());
        return _referrer ?? "";
    }

    public void SendLogin() => Send("af_login");

    public void SendChapterCompleted(string chapter) => Send("g_chapter_completed", ("chapterid", chapter));

    public void SendEpisodeCompleted(string episode) => Send("g_episode_completed", ("episodeid", episode));

    public void SendChapterMilestone(int chapter) => Send(string.Create(CultureInfo.InvariantCulture, $"g_chapter{chapter}_completed"));

    /// <summary>Reports what the store has sold: with the store's signature if the receipt has one, otherwise as a plain event.</summary>
    public void SendPurchase(PlatformProduct product)
    {
        var price = product.Price.ToString("0.##", CultureInfo.InvariantCulture);
        if (_attribution is not null && !TrySendVerified(product, price))
            Send("af_purchase",
                ("af_currency", product.CurrencyCode),
                ("af_revenue", price),
                ("af_quantity", "1"),
                ("af_content_type", product.Title));
        if (_social is { IsInitialized: true } social)
            Tell("The social network doesn't take a purchase", () => social.LogPurchase((float)product.Price, product.CurrencyCode));
    }

    private bool TrySendVerified(PlatformProduct product, string price) => Tell("The purchase can't be reported with its signature", () =>
    {
        var receipt = JsonSerializer.Deserialize<JsonElement>(product.Receipt ?? "");
        if (!(receipt.TryGetProperty("signature", out _) && receipt.TryGetProperty("json", out _))
            && receipt.TryGetProperty("Payload", out var payload))
            receipt = JsonSerializer.Deserialize<JsonElement>(payload.GetString()!);
        var (signature, data) = (receipt.GetProperty("signature").GetString()!, receipt.GetProperty("json").GetString()!);
        _attribution!.ReportVerifiedPurchase(_settings.StorePublicKey, signature, data, price, product.CurrencyCode);
    });

    private void Send(string name, params (string Key, string Value)[] parameters) => Tell(
        "An event can't be reported",
        () => _attribution?.SendEvent(name, parameters.ToDictionary(entry => entry.Key, entry => entry.Value)));

    private void StartAttribution() =>
        Tell("Attribution can't start", () => _attribution?.Start(_settings.AttributionDevKey, Device.ApplicationId, StoreName));

    private async Task StartSocialNetwork()
    {
        if (_social is null || _settings.SocialAppId == "")
            return;
        if (!_social.IsInitialized)
            await _social.Initialize(_settings.SocialAppId);
        if (!_social.IsInitialized)
        {
            Log.Info("The social network can't be reached");
            return;
        }
        _social.ReportActivation();
        if (await _social.GetDeferredLink() is { Length: > 0 } link)
            ParseLink(link);
    }

    /// <summary>The link that led to the installation may name a referrer, which replaces the one that the platform knows.</summary>
    private void ParseLink(string link) => Tell("The link that led to the installation can't be read", () =>
    {
        var address = new Uri(link);
        var query = address.Query.TrimStart('?').Split('&').Select(part => part.Split('='))
            .ToDictionary(pair => pair[0], pair => pair.Length > 1 ? Uri.UnescapeDataString(pair[1]) : null);
        if (address.Host == "referrer" && query.GetValueOrDefault("referrer") is { } referrer)
            _referrer = referrer;
    });
}
