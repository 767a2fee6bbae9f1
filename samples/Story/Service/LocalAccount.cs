using System.Globalization;
using System.Text.Json;
using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>The one user of the local service: balances, saves and purchases, and how each operation changes them.</summary>
internal sealed class LocalAccount(ServedStory story, Func<string, ResourceListEntry?> resource, string manifestHash)
{
    private const int Hour = 3600;

    private static readonly StoreProduct[] StoreProducts =
    [
        new(1, AssetGroup.Ruby, "A handful of rubies", "", "storvane.ruby.10", "0.99", 10, 0, false),
        new(2, AssetGroup.Ruby, "A chest of rubies", "", "storvane.ruby.60", "4.99", 60, 12, true),
        new(3, AssetGroup.Ticket, "Tickets for a weekend", "", "storvane.ticket.5", "1.99", 5, 1, false),
    ];

    private static readonly ExchangeEntry[] Exchanges =
    [
        new(1, AssetGroup.Ticket, 1, AssetGroup.Ruby, 3, "One ticket", ""),
        new(2, AssetGroup.Ruby, 1, AssetGroup.Point, 100, "One ruby", ""),
    ];

    private readonly Dictionary<AssetGroup, int> _balances = new()
    {
        [AssetGroup.Point] = 300,
        [AssetGroup.Ticket] = 5,
        [AssetGroup.Ruby] = 20,
    };

    /// <summary>Each episode has a place of its own in each language.</summary>
    private readonly Dictionary<(int Drama, int Episode, int Slot, int Language), SaveRecord> _saves = [];
    private readonly Dictionary<int, string?> _nicknames = [];
    private readonly Dictionary<string, int> _bought = [];
    private readonly List<string> _credited = [];
    private readonly HashSet<string> _endedChapters = [];
    private readonly Dictionary<string, int> _chatTurns = [];
    private readonly string _userId = Guid.NewGuid().ToString("N");
    private int _language = story.Texts.Keys.FirstOrDefault()?.Id ?? 1;
    private bool _isNew = true;
    private int _nextTicket = Now + Hour;
    private int _nextVideo;
    private int _nextMinigame;

    private static int Now => (int)DateTimeOffset.UtcNow.ToUnixTimeSeconds();

    private UserStatus Status => new(
        _balances[AssetGroup.Point], _balances[AssetGroup.Ticket], _balances[AssetGroup.Ruby],
        _language, _nextTicket, _nextVideo, "", _userId);

    /// <exception cref="InvalidOperationException">A call can't be granted, for want of currency or of the thing asked for.</exception>
    public Dictionary<string, object> Answer(JsonElement calls)
    {
        var answers = new Dictionary<string, object>();
        foreach (var call in calls.EnumerateArray().Where(call => call.ValueKind != JsonValueKind.Null))
        {
            var code = Text(call, "id");
            if (Answer(code, call) is { } answer)
                answers[code] = answer;
        }
        return answers;
    }

    private object? Answer(string code, JsonElement call) => code switch
    {
        ApiCodes.Account => Greet(),
        ApiCodes.PromotedDramas => new PromotedDramaList([]),
        ApiCodes.ClientConfig => new Dictionary<string, string> { ["constants_version"] = "1" },
        ApiCodes.AdBonus => new AdBonusInfo(30, ""),
        ApiCodes.Triggers => Array.Empty<Trigger>(),
        ApiCodes.Analytics => AcknowledgeEvents(call),
        ApiCodes.UserStatus => Status,

        ApiCodes.Drama => story.Drama with { ManifestList = [Manifest()] },
        ApiCodes.DramaManifests => new[] { Manifest() },
        ApiCodes.Resources => Resources(call.GetProperty("hash_list")),

        ApiCodes.Languages => story.Texts.Keys.ToArray(),
        ApiCodes.Texts => Texts(Number(call, "language_id")),
        ApiCodes.SetLanguage => Do(() => _language = Number(call, "language_id")),

        ApiCodes.Saves => _saves.Values.Where(save => save.DramaId == Number(call, "drama_id")).ToArray(),
        ApiCodes.SaveProgress => Do(() => Save(call, Text(call, "data"))),
        ApiCodes.JumpToChapter or ApiCodes.RestartChapter => Do(() => Save(call, "")),
        ApiCodes.ResetProgress => Do(() => _saves.Remove(SlotOf(call))),
        ApiCodes.ChapterEnd => EndChapter(call),
        ApiCodes.Nicknames => _nicknames.Select(entry => new DramaNickname(entry.Key, entry.Value, "1")).ToArray(),
        ApiCodes.SaveNickname => Do(() => _nicknames[Number(call, "drama_id")] = Text(call, "nickname")),

        ApiCodes.TicketRefill => Grant(ref _nextTicket, 4 * Hour, AssetGroup.Ticket, 1),
        ApiCodes.VideoBonus => Grant(ref _nextVideo, Hour, AssetGroup.Point, 30),
        ApiCodes.MinigameStatus => new MinigameStatus("slot", _nextMinigame <= Now, _nextMinigame <= Now, _nextMinigame),
        ApiCodes.MinigameStart => PlayMinigame(),
        ApiCodes.MinigameAdBonus => new MinigameAdBonusResult(Add(AssetGroup.Point, 10)),

        ApiCodes.StoreProducts => StoreProducts,
        ApiCodes.Exchanges => Exchanges,
        ApiCodes.Exchange => Do(() => Exchange(call)),
        ApiCodes.Purchase or ApiCodes.PurchaseReceipt => Credit(Text(call, "receipt")),
        ApiCodes.LocalProducts => PaidChoices(),
        ApiCodes.LocalPurchase => Do(() => Buy(Text(call, "product_key"), Number(call, "product_num"))),

        ApiCodes.Chat => Chat(call),
        _ => null,
    };

    private AccountInfo Greet()
    {
        var greeting = new AccountInfo(new CurrencyAmounts(0, 0), _isNew, _credited.Count > 0);
        _isNew = false;
        return greeting;
    }

    private static string[] AcknowledgeEvents(JsonElement call)
    {
        using var events = JsonDocument.Parse(Text(call, "json"));
        return [.. events.RootElement.GetProperty("list").EnumerateArray().Select(item => Text(item, "id"))];
    }

    private ManifestInfo Manifest() =>
        new(story.Drama.DramaId, resource(manifestHash)!.Url, manifestHash, story.FileKey, story.Drama.Version, story.Drama.Serial);

    private ResourceListEntry[] Resources(JsonElement hashes) =>
        [.. hashes.EnumerateArray().Select(hash => resource(hash.GetString()!)).OfType<ResourceListEntry>()];

    private LocalProduct[] PaidChoices() =>
        [.. story.PaidChoices.Select(choice => choice with { PurchasedCount = _bought.GetValueOrDefault(choice.Key!) })];

    private I18NBundle Texts(int id)
    {
        var (info, texts) = story.Texts.First(entry => entry.Key.Id == id);
        return new(id, info.Version, [.. texts.Select(text => new I18NEntry(text.Key, text.Value))]);
    }

    private void Save(JsonElement call, string data)
    {
        var (drama, slot, chapter) = (Number(call, "drama_id"), Number(call, "save_slot"), Number(call, "chapter_id"));
        var episode = Number(call, "episode_id");
        var storyId = story.Drama.EpisodeList?.FirstOrDefault(info => info?.EpisodeId == episode)?.StoryId ?? 1;
        var command = call.TryGetProperty("command_id", out _) ? Number(call, "command_id") : 0;
        var playedAt = DateTime.UtcNow.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
        _saves[SlotOf(call)] = new(drama, episode, storyId, _language, chapter, command, slot, chapter - 1, playedAt, 1, "1", data);
    }

    private (int Drama, int Episode, int Slot, int Language) SlotOf(JsonElement call) =>
        (Number(call, "drama_id"), Number(call, "episode_id"), Number(call, "save_slot"), _language);

    private ChapterEndResult EndChapter(JsonElement call)
    {
        var isFirstTime = _endedChapters.Add($"{Number(call, "episode_id")}/{Number(call, "chapter_id")}");
        return new(new CurrencyAmounts(0, isFirstTime ? Add(AssetGroup.Ruby, 1) : 0));
    }

    private bool Grant(ref int due, int pause, AssetGroup group, int amount)
    {
        if (due > Now)
            return false;
        due = Now + pause;
        Add(group, amount);
        return true;
    }

    private MinigameResult PlayMinigame()
    {
        if (_nextMinigame > Now)
            throw new InvalidOperationException("The minigame is not ready yet");
        _nextMinigame = Now + Hour;
        var prize = Random.Shared.Next(6);
        return new(Add(AssetGroup.Point, 20 * prize), prize, 0, "", false, _nextMinigame);
    }

    private void Exchange(JsonElement call)
    {
        var offer = Exchanges.First(offer => offer.AssetId == Number(call, "asset_id"));
        Add(offer.ExAssetGroupId, -offer.ExAssetNum);
        Add(offer.AssetGroupId, offer.AssetNum);
    }

    /// <summary>A receipt is good once, and names the product that was bought.</summary>
    private string[] Credit(string receipt)
    {
        var product = StoreProducts.First(product => receipt.Contains(product.StoreProductId!));
        if (!_credited.Contains(receipt))
        {
            _credited.Add(receipt);
            Add(product.Group, product.Amount + product.Bonus);
        }
        return [$"T{_credited.IndexOf(receipt) + 1}"];
    }

    private void Buy(string key, int count)
    {
        var choice = story.PaidChoices.First(choice => choice.Key == key);
        Add(AssetGroup.Ruby, -choice.RubyPrice * count);
        Add(AssetGroup.Ticket, -choice.TicketPrice * count);
        _bought[key] = _bought.GetValueOrDefault(key) + count;
    }

    private AIChatMessage Chat(JsonElement call)
    {
        var conversation = Text(call, "conversation_id");
        var turn = _chatTurns.GetValueOrDefault(conversation);
        _chatTurns[conversation] = turn + 1;
        var isLast = turn >= story.ChatLines.Count - 1;
        return new(conversation, story.ChatLines[Math.Min(turn, story.ChatLines.Count - 1)], isLast ? "smile" : "", isLast, isLast);
    }

    private int Add(AssetGroup group, int amount)
    {
        if (_balances[group] + amount < 0)
            throw new InvalidOperationException($"Not enough of {group}");
        _balances[group] += amount;
        return amount;
    }

    private static object? Do(Action change)
    {
        change();
        return null;
    }

    private static string Text(JsonElement call, string key) => call.GetProperty(key).ToString();

    private static int Number(JsonElement call, string key) => int.Parse(Text(call, key), CultureInfo.InvariantCulture);
}
