using System.Globalization;
using Header = System.Collections.Generic.KeyValuePair<string, string>;

namespace Storvane.Service;

/// <summary>
/// Every operation of the service. A failure is a <see cref="ServiceException"/>; when the service is away or
/// wants a newer version, the shell's two handlers hear of it instead and the operation counts as cancelled.
/// </summary>
public sealed class ApiClient(ServiceOptions options, RequestRunner runner, IAnalyticsSource? analytics = null)
{
    private const string Yes = "1";

    private readonly ApiTransport _transport = new(options, runner);
    private bool _analyticsInFlight;

    public Action? OnUpdateRequired { get; set; }

    public Action<MaintenanceNotice>? OnMaintenance { get; set; }

    private static Call UserStatusCall => new(ApiCodes.UserStatus, (ApiCodes.Analytics, null));

    private Call LanguagesCall => new(ApiCodes.Languages, ("app_type_id", options.AppType));

    private Header AppVersion => new(ApiHeaderNames.AppVersion, options.AppVersion);

    private Header AppType => new(ApiHeaderNames.AppType, options.AppType.ToString(CultureInfo.InvariantCulture));

    private static Header OsType => new(ApiHeaderNames.OsType, "2");

    private static Header VersionCheck => new(ApiHeaderNames.VersionCheck, Yes);

    private static Header IgnoreError => new(ApiHeaderNames.IgnoreError, Yes);

    private static Header Report => new(ApiHeaderNames.Report, Yes);

    /// <param name="version">The version of the client configuration that the shell holds, "0" for none.</param>
    public async Task<StartupReply> Login(
        string? accountId, string packageName, string? referrer, string version, string? deviceName, string? countryCode)
    {
        var reply = await SendWithAnalytics<StartupReply>(
            [
                new(ApiCodes.Account, ("account_id", accountId)),
                new(ApiCodes.Drama, ("package_name", packageName)),
                new(ApiCodes.PromotedDramas),
                new(ApiCodes.ClientConfig, ("version", version)),
                UserStatusCall,
                new(ApiCodes.MinigameStatus),
                LanguagesCall,
                new(ApiCodes.StoreProducts),
                new(ApiCodes.Exchanges),
                new(ApiCodes.Notice, ("package_name", packageName)),
                new(ApiCodes.AdBonus),
                new(ApiCodes.Triggers),
            ],
            VersionCheck,
            AppVersion,
            OsType,
            Required(ApiHeaderNames.CountryCode, countryCode),
            Required(ApiHeaderNames.DeviceName, deviceName),
            new(ApiHeaderNames.Referrer, referrer ?? ""),
            AppType,
            new(ApiHeaderNames.PackageName, packageName));
        if (reply.AnalyticsAcks is { } acks)
            analytics?.Acknowledge(acks);
        return reply;
    }

    public Task<UserStatusReply> GetUserStatus() => SendWithAnalytics<UserStatusReply>([UserStatusCall]);

    public Task<ProgressLoadReply> LoadGameProgress(int dramaId, int episodeId, int chapterId, int saveSlot) => Send<ProgressLoadReply>(
        [
            Position(ApiCodes.ChapterPosition, dramaId, episodeId, chapterId, saveSlot),
            UserStatusCall,
            // Episode 0 asks for the products of the whole drama.
            new(ApiCodes.LocalProducts, ("drama_id", dramaId), ("episode_id", 0)),
            new(ApiCodes.Saves, ("drama_id", dramaId)),
            new(ApiCodes.Nicknames, ("drama_id", dramaId)),
        ],
        AppVersion, OsType, new(ApiHeaderNames.Referrer, ""), VersionCheck);

    public Task<ChapterReply> JumpToChapter(int dramaId, int episodeId, int chapterId, int saveSlot) => Send<ChapterReply>(
        [
            Position(ApiCodes.JumpToChapter, dramaId, episodeId, chapterId, saveSlot),
            UserStatusCall,
            new(ApiCodes.Saves, ("drama_id", dramaId), ("episode_id", episodeId)),
            new(ApiCodes.Nicknames, ("drama_id", dramaId)),
        ],
        AppVersion, OsType, VersionCheck);

    public Task<ChapterReply> RestartChapter(int dramaId, int episodeId, int chapterId, int saveSlot) =>
        Send<ChapterReply>(Move(ApiCodes.RestartChapter, dramaId, episodeId, chapterId, saveSlot));

    public Task<ChapterEndReply> EndChapter(ChapterProgress progress) => Send<ChapterEndReply>(
        [
            new(ApiCodes.ChapterEnd,
                ("drama_id", progress.DramaId),
                ("episode_id", progress.EpisodeId),
                ("chapter_id", progress.ChapterId)),
            Save(progress),
            UserStatusCall,
        ]);

    public Task SaveGameProgress(ChapterProgress progress, string? nickname, float systemVolume, float appVolume) => Send<EmptyReply>(
        [
            Save(progress),
            new(ApiCodes.SaveNickname, ("drama_id", progress.DramaId), ("nickname", nickname)),
            new(ApiCodes.VolumeReport,
                ("drama_id", progress.DramaId),
                ("episode_id", progress.EpisodeId),
                ("chapter_id", progress.ChapterId),
                ("systemvol", systemVolume),
                ("appvol", appVolume)),
        ],
        IgnoreError);

    public Task ResetGameProgress(int dramaId, int episodeId, int saveSlot) => Send<EmptyReply>(
        [new(ApiCodes.ResetProgress, ("drama_id", dramaId), ("episode_id", episodeId), ("save_slot", saveSlot))]);

    public Task<ResourcesListReply> DownloadResourcesList(int dramaId, string packageName, IReadOnlyList<string> hashes) =>
        Send<ResourcesListReply>(
            [new(ApiCodes.Resources) { ["drama_id"] = dramaId, ["package_name"] = packageName, ["hash_list"] = hashes }], IgnoreError);

    public Task<LanguageListReply> DownloadLanguageList(string packageName) =>
        Send<LanguageListReply>([LanguagesCall], VersionCheck, AppType, new(ApiHeaderNames.PackageName, packageName));

    public Task<UserStatusReply> SetLanguage(int languageId) =>
        Send<UserStatusReply>([new(ApiCodes.SetLanguage, ("language_id", languageId)), UserStatusCall], AppType);

    public Task<I18NReply> RequestI18N(int languageId) => Send<I18NReply>([new(ApiCodes.Texts, ("language_id", languageId))]);

    public Task<TicketRefillReply> RequestTicketRefill() => Send<TicketRefillReply>([new(ApiCodes.TicketRefill), UserStatusCall]);

    public Task<VideoBonusReply> RequestVideoBonus() => Send<VideoBonusReply>([new(ApiCodes.VideoBonus), UserStatusCall]);

    public Task<MinigameStartReply> RequestMinigameStart() => Send<MinigameStartReply>([new(ApiCodes.MinigameStart), UserStatusCall]);

    public Task<MinigameAdBonusReply> RequestMinigameAdBonus() =>
        Send<MinigameAdBonusReply>([new(ApiCodes.MinigameAdBonus), UserStatusCall]);

    /// <summary>Credits a purchase of the platform's store; <see cref="CompletePurchase"/> follows with the ids that come back.</summary>
    public Task<PurchaseReply> RequestPurchase(string receipt, string currencyCode, decimal localizedPrice) => Send<PurchaseReply>(
        [Receipt(ApiCodes.Purchase, receipt, currencyCode, localizedPrice), UserStatusCall], AppVersion, OsType, VersionCheck);

    public Task CompletePurchase(IReadOnlyList<string?>? transactionIds) =>
        Exchange([new(ApiCodes.PurchaseCompletion, ("transaction_ids", transactionIds))]);

    public Task<LocalPurchaseReply> RequestLocalPurchase(string productKey, int productNum, int dramaId, int episodeId, int chapterId) =>
        Send<LocalPurchaseReply>(
        [
            new(ApiCodes.LocalPurchase,
                ("product_key", productKey),
                ("drama_id", dramaId),
                ("episode_id", episodeId),
                ("chapter_id", chapterId),
                ("product_num", productNum)),
            new(ApiCodes.LocalProducts, ("drama_id", dramaId), ("episode_id", episodeId)),
            UserStatusCall,
        ]);

    /// <summary>Exchanges currency; the values are those of an <see cref="ExchangeEntry"/>.</summary>
    public Task<UserStatusReply> RequestExchange(int assetId, int assetNum, AssetGroup exchangeGroup, int exchangeNum) =>
        Send<UserStatusReply>(
        [
            new(ApiCodes.Exchange,
                ("asset_id", assetId),
                ("asset_num", assetNum),
                ("exchange_asset_group_id", (int)exchangeGroup),
                ("exchange_asset_num", exchangeNum)),
            UserStatusCall,
        ]);

    public Task<AIChatReply> RequestAIChat(
        int dramaId, string conversationId, string commandId, string? profileId, ChatMessageType type, int affection, string message) =>
        Send<AIChatReply>(
        [
            new(ApiCodes.Chat)
            {
                ["drama_id"] = dramaId,
                ["conversation_id"] = conversationId,
                ["command_id"] = commandId,
                ["profile_id"] = profileId,
                ["type"] = type,
                ["affection"] = affection,
                ["message"] = message,
            },
        ]);

    /// <summary>Tells the service about a request that it failed to process. A report is never reported itself.</summary>
    public Task ReportRequestError(string request, string response) =>
        Exchange([new(ApiCodes.ErrorReport, ("request", request), ("response", response))], IgnoreError, Report);

    // The service offers the following as well; the shell has no use for them yet.

    public Task<DramaDetailReply> RequestDramaDetail(int dramaId) => Send<DramaDetailReply>([new(ApiCodes.Drama, ("drama_id", dramaId))]);

    public Task<DramaManifestsReply> RequestDramaManifests(int dramaId, int serial) =>
        Send<DramaManifestsReply>([new(ApiCodes.DramaManifests, ("drama_id", dramaId), ("serial", serial))]);

    public Task SearchDramas(string keyword) => Send<DramaSearchReply>([new(ApiCodes.DramaSearch, ("keyword", keyword))]);

    public Task<ChapterReply> RequestChapterPosition(int dramaId, int episodeId, int chapterId, int saveSlot) => Send<ChapterReply>(
        Move(ApiCodes.ChapterPosition, dramaId, episodeId, chapterId, saveSlot), AppVersion, OsType, VersionCheck);

    public Task<PurchaseReceiptReply> SendPurchaseReceipt(string receipt, string currencyCode, decimal localizedPrice) =>
        Send<PurchaseReceiptReply>(
            [Receipt(ApiCodes.PurchaseReceipt, receipt, currencyCode, localizedPrice), UserStatusCall], AppVersion, OsType, VersionCheck);

    public Task<ShopListsReply> RequestShopLists() => Send<ShopListsReply>([new(ApiCodes.StoreProducts), new(ApiCodes.Exchanges)]);

    public Task<UserStatusReply> RequestShopProduct(int productId) =>
        Send<UserStatusReply>([new(ApiCodes.ShopProduct, ("shop_product_id", productId)), UserStatusCall]);

    public Task<UserStatusReply> SendAssetCount(int assetId, int assetNum) =>
        Send<UserStatusReply>([new(ApiCodes.AssetCount, ("asset_id", assetId), ("asset_num", assetNum)), UserStatusCall]);

    public Task<UserStatusReply> SendStatusOnly() => Send<UserStatusReply>([new(ApiCodes.StatusOnly), UserStatusCall]);

    public Task SendBareCall() => Send<EmptyReply>([new(ApiCodes.BareCall)]);

    public Task<StringListReply> RequestStringList() => Send<StringListReply>([new(ApiCodes.StringList)]);

    public Task ReportLogMessage(string condition, string type, string trace) =>
        Send<EmptyReply>([new(ApiCodes.LogReport, ("condition", condition), ("type", type), ("trace", trace))], IgnoreError, Report);

    public Task ReportChapterEvent(
        int dramaId, int episodeId, int chapterId, string description, IEnumerable<KeyValuePair<string, int>> counters)
    {
        var call = new Call(ApiCodes.ChapterEvent,
            ("drama_id", dramaId), ("episode_id", episodeId), ("chapter_id", chapterId), ("desc", description));
        foreach (var (name, count) in counters)
            call.TryAdd(name, count.ToString(CultureInfo.InvariantCulture));
        return Send<EmptyReply>([call]);
    }

    public Task<PackageUrlReply> RequestPackageUrl(string packageName) =>
        Send<PackageUrlReply>([new(ApiCodes.PackageUrl, ("package_name", packageName))]);

    private static Call Position(string code, int dramaId, int episodeId, int chapterId, int saveSlot) =>
        new(code, ("drama_id", dramaId), ("episode_id", episodeId), ("chapter_id", chapterId), ("save_slot", saveSlot));

    private static Call[] Move(string code, int dramaId, int episodeId, int chapterId, int saveSlot) =>
    [
        Position(code, dramaId, episodeId, chapterId, saveSlot),
        UserStatusCall,
        new(ApiCodes.Saves, ("drama_id", dramaId)),
        new(ApiCodes.Nicknames, ("drama_id", dramaId)),
    ];

    private static Call Save(ChapterProgress progress) => new(ApiCodes.SaveProgress,
        ("drama_id", progress.DramaId),
        ("episode_id", progress.EpisodeId),
        ("story_id", progress.StoryId),
        ("chapter_id", progress.ChapterId),
        ("command_id", progress.CommandId),
        ("point", progress.ChapterId - 1),
        ("save_slot", progress.SaveSlot),
        ("data", progress.Data));

    private static Call Receipt(string code, string receipt, string currencyCode, decimal localizedPrice) =>
        new(code, ("receipt", receipt), ("currency_code", currencyCode), ("localized_price", localizedPrice));

    private Header Required(string name, string? value)
    {
        if (value is null)
            options.LogError($"Header {name} was not set while was required");
        return new(name, value ?? "");
    }

    /// <summary>
    /// The last place of the request is for waiting analytics, and nil without them. Only one request carries them at a time.
    /// </summary>
    private async Task<T> SendWithAnalytics<T>(Call[] calls, params Header[] headers) where T : class
    {
        if (analytics is null || _analyticsInFlight || !analytics.HasPending)
            return await Send<T>([.. calls, null], headers);

        _analyticsInFlight = true;
        try
        {
            var upload = new Call(ApiCodes.Analytics, ("json", analytics.GetPayload()));
            return await Send<T>([.. calls, upload], [.. headers, new(ApiHeaderNames.Analytics, Yes)]);
        }
        finally
        {
            _analyticsInFlight = false;
        }
    }

    private async Task<T> Send<T>(Call?[] calls, params Header[] headers) where T : class
    {
        var answer = await Exchange(calls, headers);
        var reply = Decode<T>(answer);
        if (answer.Headers.GetValueOrDefault(ApiHeaderNames.Analytics) == "0")
            analytics?.Disable();
        return reply;
    }

    private static T Decode<T>(HttpReply answer) where T : class
    {
        const string message = "Error: unable to decode server response: ";
        try
        {
            return Codec.Decode<T>(answer.Body) ?? throw new ServiceException(ResponseStatus.InvalidResponse, message, answer.Headers);
        }
        catch (InvalidDataException failure)
        {
            throw new ServiceException(ResponseStatus.InvalidResponse, message + failure.Message, answer.Headers, failure);
        }
    }

    private async Task<HttpReply> Exchange(Call?[] calls, params Header[] headers)
    {
        var request = Codec.Encode(calls);
        try
        {
            return await _transport.Send(request, headers);
        }
        catch (ServiceException failure) when (failure.Status == ResponseStatus.Maintenance && OnMaintenance is not null)
        {
            OnMaintenance(MaintenanceNotice.Read(failure.Headers));
            throw new OperationCanceledException(failure.Message, failure);
        }
        catch (ServiceException failure) when (failure.Status == ResponseStatus.UpdateRequired && OnUpdateRequired is not null)
        {
            OnUpdateRequired();
            throw new OperationCanceledException(failure.Message, failure);
        }
        catch (ServiceException failure) when (failure.Status == ResponseStatus.ServerError && !headers.Contains(Report))
        {
            var shown = JsonText.Render(Codec.Encode(calls.Select(call => call?.ForLog()).ToArray()));
            options.LogError($"Request error: {failure.Message}\nwith request:\n{shown}");
            _ = ReportInBackground(JsonText.Render(request), failure.Message);
            throw;
        }
    }

    private async Task ReportInBackground(string request, string response)
    {
        try
        {
            await ReportRequestError(request, response);
        }
        catch (ServiceException failure)
        {
            options.LogWarning($"Request error was not reported: {failure.Message}");
        }
        catch (OperationCanceledException)
        {
            // The shell's handlers have told the user.
        }
    }
}
