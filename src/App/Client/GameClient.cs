using Storvane.Host;
using Storvane.Player;
using Storvane.Service;

namespace Storvane.App;

/// <summary>
/// The application's one client of the service. It keeps what the login said and gives the screens what they show.
/// An operation that fails throws an exception and can be tried again. After an <see cref="OperationCanceledException"/> show no
/// error: either the caller has cancelled it, or the reader is being told of a maintenance or an update.
/// </summary>
public sealed partial class GameClient
{
    private const int SaveSlot = 1;

    private readonly DeploymentSettings _settings;
    private readonly LocalRecords _records;
    private readonly CrashReportMetadata _crash;
    private readonly IGameAnalytics? _analytics;
    private readonly ApiClient _api;
    private readonly Stored<Dictionary<string, string>> _constantsFile;
    private readonly Stored<I18NData> _textsFile;

    private string _packageName;
    private string? _userId;
    private int _dramaId = -1;
    private DramaSex _dramaSex;
    private Dictionary<string, string>? _constants;

    /// <summary>What the service says of each episode of the <see cref="Drama"/>, in their order; a place can be empty.</summary>
    private IReadOnlyList<EpisodeInfo?>? _episodeInfos;

    /// <summary>What the shop sells and exchanges; an answer can lack either.</summary>
    private ShopListsReply _shop = new(null, null);

    private IReadOnlyList<PromotedDrama> _banners = [];

    /// <exception cref="HostException">The settings name no service.</exception>
    public GameClient(
        string packageName,
        DeploymentSettings settings,
        UserProfileService profile,
        LocalRecords records,
        CrashReportMetadata crash,
        IGameAnalytics? analytics = null)
    {
        (_packageName, _settings, _records, _crash, _analytics) = (packageName, settings, records, crash, analytics);
        _constantsFile = new(records, "const.dat");
        _textsFile = new(records, "lang.dat");
        _api = new ApiClient(
            new ServiceOptions
            {
                ApiAddress = Address(settings.ApiAddress, nameof(settings.ApiAddress)),
                TokenAddress = Address(settings.TokenAddress, nameof(settings.TokenAddress)),
                ClientSecret = settings.TokenClientSecret,
                UserName = profile.UserUuid,
                Password = profile.UserGuid,
                PackageName = packageName,
                AppVersion = Device.ApplicationVersion,
                LogWarning = text => Log.Warn(text),
                LogError = text => Log.Error(text),
            },
            Requests,
            analytics);
        Payments = new Payments(_api);
        Drama = new PublishedDrama(_api, new(records, "drama.dat"));
    }

    /// <summary>Called when the service is away for a while; the operation that found out is cancelled.</summary>
    public Action<MaintenanceNotice>? OnMaintenance
    {
        set => _api.OnMaintenance = value;
    }

    /// <summary>Called when the service wants a newer version of the program; the operation that found out is cancelled.</summary>
    public Action? OnForceUpdate
    {
        set => _api.OnUpdateRequired = value;
    }

    public Payments Payments { get; }

    public PublishedDrama Drama { get; }

    /// <summary>Sends the requests. One that is given up there is sent again, unless that could cost the reader something.</summary>
    public RequestRunner Requests { get; } = new(1);

    /// <summary>Signs in and opens the drama, which is only downloaded when it has changed. Choose a language first.</summary>
    /// <param name="userName">The player's id with the games service, if there is one.</param>
    /// <param name="referrer">What led to the installation.</param>
    public async Task<LoginResult> Login(
        string? userName, string packageName, string? referrer, CancellationToken cancellation = default)
    {
        if (_language is null)
            throw new ClientException("Language not set before login");
        if (packageName != _packageName)
        {
            _packageName = packageName;
            await SetLanguage(_language, cancellation);
        }

        _constants ??= _constantsFile.Read();
        var version = _constants?.GetValueOrDefault("constants_version") ?? "0";
        var reply = await _api.Login(userName, packageName, referrer, version, Device.Name, Device.Region, cancellation);

        var detail = reply.Drama ?? throw new ClientException("The login names no drama");
        (_dramaId, _dramaSex, _episodeInfos) = (detail.DramaId, detail.Sex, detail.EpisodeList);
        _shop = new ShopListsReply(reply.StoreProducts, reply.Exchanges);
        _banners = Filled(reply.PromotedDramas?.Dramas);
        if (Filled(reply.Languages) is { Count: > 0 } languages)
            _languages = languages;
        if (reply.Config is not null)
            Keep(reply.Config);
        var status = await ReadBalances(reply.Status, cancellation);
        _userId = status?.UserId;
        _crash.SetUserId(_userId);

        var hasChoiceMetrics = !_settings.PackagesWithoutChoiceMetrics.Split(' ').Contains(packageName);
        var drama = await Drama.Open(detail, packageName, hasChoiceMetrics, cancellation);
        if (string.IsNullOrEmpty(drama.defaultPlayerName))
            drama.defaultPlayerName = new LocalizedText(Line == "Female" ? "DEFAULT_FEMALE_NAME" : "DEFAULT_MALE_NAME");
        return new LoginResult(
            drama,
            GameConstants.Read(_constants ?? []),
            new LoginData(
                reply.Account?.Bonus ?? new CurrencyAmounts(0, 0),
                reply.AdBonus ?? new AdBonusInfo(0, null),
                reply.Minigame,
                reply.Account?.IsPayingUser ?? false,
                Filled(reply.Triggers)),
            status);
    }

    /// <summary>The balances as they are now.</summary>
    /// <param name="tickets">How many the reader needs, as for <see cref="GetLastStatus"/>.</param>
    public async Task<UserStatusView?> GetUserStatus(int tickets = 0, CancellationToken cancellation = default)
    {
        Payments.Balances = (await _api.GetUserStatus(cancellation)).Status;
        return await GetLastStatus(tickets, cancellation);
    }

    /// <summary>The balances that came with the last answer.</summary>
    /// <param name="tickets">If there are fewer, the service is asked for one that may be due: only its clock counts.</param>
    public async Task<UserStatusView?> GetLastStatus(int tickets = 0, CancellationToken cancellation = default)
    {
        var status = await ReadBalances(Payments.Balances, cancellation);
        if (status is not { NextTicketRefill: > 0 } || status.Ticket >= tickets)
            return status;
        try
        {
            return (await RequestTicketRefill(cancellation)).Status ?? status;
        }
        catch (ServiceException refusal) when (!refusal.IsInDoubt)
        {
            Log.Warn($"The service gives no ticket: {refusal.Message}");
            return status;
        }
    }

    /// <summary>Says something to a character of the story and gives its answer.</summary>
    /// <param name="conversationId">Chosen by the caller, and the same until the conversation ends.</param>
    public async Task<AIChatMessage> RequestAIChat(
        string conversationId,
        string commandId,
        string? profileId,
        ChatMessageType type,
        int affection,
        string message,
        CancellationToken cancellation = default)
    {
        var reply = await _api.RequestAIChat(_dramaId, conversationId, commandId, profileId, type, affection, message, cancellation);
        return reply.Answer ?? throw new ClientException("The character has no answer");
    }

    /// <summary>Constants without a version hold for this run only.</summary>
    private void Keep(IReadOnlyDictionary<string, string?> constants)
    {
        _constants = constants.Where(entry => entry.Value is not null).ToDictionary(entry => entry.Key, entry => entry.Value!);
        if (_constants.ContainsKey("constants_version"))
            _constantsFile.Write(_constants);
    }

    /// <summary>
    /// The balances that an answer names. If it doesn't, they are asked for: they may have changed. Null when they can't be had, because
    /// what was asked for has been done all the same.
    /// </summary>
    private async Task<UserStatusView?> ReadBalances(UserStatus? status, CancellationToken cancellation)
    {
        Payments.Balances = status;
        try
        {
            status ??= Payments.Balances = (await _api.GetUserStatus(cancellation)).Status;
        }
        catch (ServiceException error)
        {
            Log.Warn($"An answer lacks the balances, and they can't be fetched: {error.Message}");
        }
        return status is null ? null : new UserStatusView(
            status.Identifier,
            _languages.FirstOrDefault(language => language.Id == status.Lang)?.Title,
            status.Point,
            status.Ticket,
            status.Ruby,
            status.FreeTicketTimeStamp,
            status.VideoBonusTimeStamp);
    }

    /// <summary>The service may leave out a list, or leave gaps in it.</summary>
    private static IReadOnlyList<T> Filled<T>(IReadOnlyList<T?>? list) where T : class => [.. (list ?? []).OfType<T>()];

    private static Uri Address(string value, string name) =>
        Uri.TryCreate(value, UriKind.Absolute, out var address) && address.Scheme is "http" or "https"
            ? address
            : throw new HostException($"The setting {name} isn't a web address. A service needs both ApiAddress and TokenAddress.");
}
