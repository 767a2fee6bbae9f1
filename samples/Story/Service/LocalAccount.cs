using System.Globalization;
using System.Text;
using System.Text.Json;
using Storvane.Host;
using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>Answers the operations that one request asks for, on behalf of one reader.</summary>
internal sealed partial class LocalAccount(
    ServedStory story, ServedFiles files, Uri address, AccountState state, DateTimeOffset time, Random luck)
{
    private int Now => (int)time.ToUnixTimeSeconds();

    private int Today => DateOnly.FromDateTime(time.LocalDateTime).DayNumber;

    private ServedLanguage Language => Served(state.Language);

    private UserStatus Status => new(
        state.Balances[AssetGroup.Point], state.Balances[AssetGroup.Ticket], state.Balances[AssetGroup.Ruby],
        state.Language, state.NextTicket, state.NextFilm, "", state.Identifier);

    /// <exception cref="InvalidOperationException">The reader can't pay for an operation, or it asks for something unknown.</exception>
    public Dictionary<string, object> Answer(IEnumerable<Call?> calls)
    {
        ShortenWaits();
        var answers = new Dictionary<string, object>();
        foreach (var call in calls.OfType<Call>())
        {
            if (Answer(call) is { } answer)
                answers[call.Code] = answer;
            state.Done[call.Code] = state.Done.GetValueOrDefault(call.Code) + 1;
        }
        return answers;
    }

    private object? Answer(Call call) => call.Code switch
    {
        ApiCodes.Account => Greet(),
        ApiCodes.UserStatus => Status,
        ApiCodes.ClientConfig => new Dictionary<string, string> { ["constants_version"] = "1" },
        ApiCodes.PromotedDramas => new PromotedDramaList([Banner()]),
        ApiCodes.Triggers => new[] { Announcement() },
        ApiCodes.Analytics => AcknowledgeEvents(call),

        ApiCodes.Drama => Language.Drama with { ManifestList = [Manifest()] },
        ApiCodes.DramaManifests => new[] { Manifest() },
        ApiCodes.Resources => Resources(call["hash_list"] as IReadOnlyList<string?> ?? []),

        ApiCodes.Languages => story.Languages.Select(Describe).ToArray(),
        ApiCodes.Texts => Texts(Number(call, "language_id")),
        ApiCodes.SetLanguage => Do(() => state.Language = Served(Number(call, "language_id")).Info.Id),

        ApiCodes.Saves => Places(call),
        ApiCodes.SaveProgress => Do(() => Save(call, Text(call, "data"))),
        ApiCodes.ChapterPosition => Do(() => GoOn(call)),
        ApiCodes.RestartChapter => Do(() => Restart(call)),
        ApiCodes.JumpToChapter => Do(() => Move(call)),
        ApiCodes.ResetProgress => Do(() => state.Places.Remove(Place(call)!)),
        ApiCodes.ChapterEnd => EndChapter(call),
        ApiCodes.Nicknames => state.Nicknames.Select(entry => new DramaNickname(entry.Key, entry.Value, "1")).ToArray(),
        ApiCodes.SaveNickname => Do(() => SaveNickname(Number(call, "drama_id"), Text(call, "nickname"))),
        ApiCodes.LocalProducts => Choices(Number(call, "episode_id")),
        ApiCodes.LocalPurchase => Do(() => Own(Text(call, "product_key"))),
        ApiCodes.Chat => Chat(call),

        ApiCodes.TicketRefill => RefillTickets(),
        ApiCodes.AdBonus => new AdBonusInfo(Offers.PointsForAFilm, null),
        ApiCodes.VideoBonus => RewardFilm(),
        ApiCodes.MinigameStatus => MinigameStatus(),
        ApiCodes.MinigameStart => PlayMinigame(),
        ApiCodes.MinigameAdBonus => RewardFilmAfterMinigame(),

        ApiCodes.StoreProducts => Packs(),
        ApiCodes.Purchase or ApiCodes.PurchaseReceipt => Credit(Text(call, "receipt")),
        ApiCodes.Exchanges => ExchangeList,
        ApiCodes.Exchange => Do(() => Exchange(Number(call, "asset_id"))),

        ApiCodes.Notice or ApiCodes.PurchaseCompletion or ApiCodes.VolumeReport => null,
        ApiCodes.ChapterEvent or ApiCodes.ErrorReport or ApiCodes.LogReport => null,
        _ => Do(() => Log.Warn($"The local service doesn't know the operation {call.Code} and answers without it")),
    };

    private AccountInfo Greet()
    {
        var isNew = state.LastDay == 0;
        var rubies = Today > state.LastDay ? Offers.RubiesEachDay : 0;
        state.LastDay = Today;
        Add(AssetGroup.Ruby, rubies);
        ExpectTicket();
        return new AccountInfo(
            new CurrencyAmounts(0, rubies), isNew, IsPayingUser: !story.HasFilmsBetweenChapters || state.Receipts.Count > 0);
    }

    private Trigger Announcement() => new(
        1, Offers.Announcement.Title, Offers.Announcement.Text, files.AddressOf(Offers.Announcement.Picture), "once", "", "", "");

    private PromotedDrama Banner() => new(
        new Uri(address, $"page?about={Offers.Banner.Page}&lang={state.Language}").ToString(),
        files.AddressOf(Offers.Banner.Picture), "storvane.own-story", 1, [Offers.Banner.Moment]);

    private static string[] AcknowledgeEvents(Call call)
    {
        using var events = JsonDocument.Parse(Text(call, "json"));
        return [.. events.RootElement.GetProperty("list").EnumerateArray().Select(item => item.GetProperty("id").ToString())];
    }

    private ManifestInfo Manifest()
    {
        var file = files.Find(ServedFiles.Digest(Language.Manifest))!;
        return new(Language.Drama.DramaId, file.Url, file.Hash, file.Key, Language.Drama.Version, Language.Drama.Serial);
    }

    private ResourceListEntry[] Resources(IReadOnlyList<string?> hashes) =>
        [.. hashes.Select(hash => files.Find(hash ?? "")).OfType<ResourceListEntry>()];

    /// <summary>Clients keep the texts until their version changes, so the version is a hash of the texts.</summary>
    private LanguageInfo Describe(ServedLanguage language) =>
        language.Info with { Version = ServedFiles.Digest(Encoding.UTF8.GetBytes(address + string.Join('\n', language.Texts))) };

    private ServedLanguage Served(int id) => story.Languages.First(language => language.Info.Id == id);

    private I18NBundle Texts(int id)
    {
        var language = Served(id);
        return new(id, Describe(language).Version,
            [.. language.Texts.Select(text => new I18NEntry(text.Key, text.Value.Replace("{service}", address.ToString())))]);
    }

    private void Add(AssetGroup group, int amount)
    {
        if (state.Balances[group] + amount < 0)
            throw new InvalidOperationException($"Not enough of {group}");
        state.Balances[group] += amount;
        if (group == AssetGroup.Ticket)
            ExpectTicket();
    }

    private static object? Do(Action change)
    {
        change();
        return null;
    }

    private static string Text(Call call, string key) => Convert.ToString(call[key], CultureInfo.InvariantCulture) ?? "";

    private static int Number(Call call, string key) => int.Parse(Text(call, key), CultureInfo.InvariantCulture);
}
