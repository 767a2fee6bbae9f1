using System.Collections.Concurrent;
using System.Text;
using Storvane.Samples.Story;
using Xunit;

namespace Storvane.Service.Tests;

public sealed class LocalServiceTests : IDisposable
{
    private readonly FakeService _test = new();
    private readonly ServedStory _story = Sample.Story();
    private readonly RequestRunner _runner = new(1);
    private readonly LocalService _service;
    private readonly ApiClient _client;

    public LocalServiceTests()
    {
        _service = new(_story);
        _client = new(_test.Options(_service.Address), _runner);
    }

    public void Dispose()
    {
        _runner.Dispose();
        _service.Dispose();
        Directory.Delete(_story.Folder, recursive: true);
    }

    [Fact]
    public async Task AWholeEveningOverRealHttp()
    {
        // Signing in, and the way to the content.
        var languages = await _client.DownloadLanguageList("test.tram");
        Assert.Equal(["English", "日本語"], languages.Languages!.Select(language => language!.Title));
        Assert.Equal(2, (await _client.SetLanguage(2)).Status!.Lang);
        Assert.Equal([new("OK", "はい")], (await _client.RequestI18N(2)).Bundle!.Texts);

        var login = await _client.Login("mira", "test.tram", "", "0", "desk", "DE");
        var before = login.Status!;
        var manifest = Assert.Single(login.Drama!.ManifestList!)!;
        var text = Encoding.UTF8.GetString((await _runner.Send(new(HttpMethod.Get, manifest.Url))).Body);
        Assert.Equal("d.bin", ContentManifest.Parse(text, _test.Log.Add)!.Data);
        var resource = Assert.Single((await _client.DownloadResourcesList(7, "test.tram", [manifest.Hash!, "unknown"])).Resources!)!;
        Assert.Equal((manifest.Url, manifest.Hash), (resource.Url, resource.Hash));

        // Playing.
        Assert.Empty((await _client.LoadGameProgress(7, 70, 1, 1)).Saves!);
        await _client.SaveGameProgress(new(7, 70, 1, 2, 5, 1, "{\"a\":1}"), "Mira", 1, 1);
        var progress = await _client.LoadGameProgress(7, 70, 2, 1);
        Assert.Equal((70, 1, 2, 5, 1, "{\"a\":1}"), progress.Saves![0] is { } save
            ? (save.EpisodeId, save.StoryId, save.ChapterId, save.CommandId, save.Point, save.Data) : default);
        Assert.Equal("Mira", progress.Nicknames![0]!.Nickname);

        var paid = await _client.RequestLocalPurchase("c9", 1, 7, 70, 2);
        Assert.Equal((before.Ruby - 4, 1), (paid.Status!.Ruby, paid.LocalProducts![0]!.PurchasedCount));
        var chat = await _client.RequestAIChat(7, "c", "5", "tomo", ChatMessageType.Chat, 1, "Hi");
        Assert.Equal("You are up late as well.", chat.Answer!.Message);
        var end = await _client.EndChapter(new(7, 70, 1, 2, 9, 1, "{}"));
        Assert.Equal(paid.Status.Ruby + end.Result!.Bonus!.Ruby, end.Status!.Ruby);
        Assert.Equal(3, (await _client.JumpToChapter(7, 70, 3, 1)).Saves![0]!.ChapterId);
        Assert.Equal(1, (await _client.RestartChapter(7, 70, 1, 1)).Saves![0]!.ChapterId);
        await _client.ResetGameProgress(7, 70, 1);
        Assert.Empty((await _client.LoadGameProgress(7, 70, 1, 1)).Saves!);

        // Rewards and the shop.
        Assert.False((await _client.RequestTicketRefill()).Refilled);
        Assert.True((await _client.RequestVideoBonus()).Granted);
        Assert.False((await _client.RequestVideoBonus()).Granted);
        Assert.InRange((await _client.RequestMinigameStart()).Result!.Prize, 0, 5);
        Assert.Equal(10, (await _client.RequestMinigameAdBonus()).Result!.Point);
        var pack = login.StoreProducts![0]!;
        var purchase = await _client.RequestPurchase($"{{\"json\":\"{pack.StoreProductId}\"}}", "EUR", 0.99m);
        Assert.Equal(end.Status.Ruby + pack.Amount, purchase.Status!.Ruby);
        await _client.CompletePurchase(purchase.TransactionIds);
        var offer = login.Exchanges![0]!;
        var exchanged = await _client.RequestExchange(offer.AssetId, offer.AssetNum, offer.ExAssetGroupId, offer.ExAssetNum);
        Assert.Equal((purchase.Status.Ruby - 3, purchase.Status.Ticket + 1), (exchanged.Status!.Ruby, exchanged.Status.Ticket));
        Assert.Equal(exchanged.Status, (await _client.GetUserStatus()).Status);
        Assert.Empty(_test.Log);
    }

    public static TheoryData<ServiceFault, string> Faults => new()
    {
        { new() { Status = "" }, "fine" },
        { new() { Delay = TimeSpan.FromMilliseconds(50) }, "fine" },
        { new() { Status = "2" }, "ServerError: X_RESPONSE_STATUS: ServerError" },
        { new() { Status = "3" }, "update" },
        { new() { Status = "4" }, "Unauthorized: X_RESPONSE_STATUS: Unauthorized" },
        { new() { Status = "100" }, "maintenance" },
        { new() { Status = "5" }, "InvalidResponse: Incorrect X_RESPONSE_STATUS: 5" },
        { new() { Status = "soon" }, "InvalidResponse: Incorrect X_RESPONSE_STATUS: soon" },
        { new() { HttpStatus = 500 }, "NetworkError: " },
        { new() { CutsConnection = true }, "NetworkError: " },
    };

    [Theory]
    [MemberData(nameof(Faults))]
    public async Task EveryFaultReachesTheOneWhoCanAct(ServiceFault fault, string outcome)
    {
        var heard = "";
        _client.OnUpdateRequired = () => heard = "update";
        _client.OnMaintenance = notice => heard = notice is { Till: > 0, Link: not null, LinkRu: null } ? "maintenance" : notice.ToString();

        _service.Fault = fault;
        try
        {
            await _client.RequestShopLists();
            heard = "fine";
        }
        catch (ServiceException failure)
        {
            heard = $"{failure.Status}: {failure.Message}";
        }
        catch (OperationCanceledException)
        {
        }
        Assert.StartsWith(outcome, heard);

        _service.Fault = null;
        Assert.NotNull((await _client.GetUserStatus()).Status);
    }

    [Fact]
    public void AnswersAndNoticesArriveOnTheCallersThread()
    {
        var thread = Environment.CurrentManagedThreadId;
        var heard = new List<int>();
        _client.OnMaintenance = _ => heard.Add(Environment.CurrentManagedThreadId);

        MainThread.Run(async () =>
        {
            await _client.GetUserStatus();
            heard.Add(Environment.CurrentManagedThreadId);
            _service.Fault = new() { Status = "100" };
            await Assert.ThrowsAnyAsync<OperationCanceledException>(() => _client.GetUserStatus());
        });

        Assert.Equal([thread, thread], heard);
    }

    [Fact]
    public async Task FilesNeedTheirKeyAndCarryTheirDigest()
    {
        using var guarded = new LocalService(_story with { FileKey = "k1" });
        var login = await new ApiClient(_test.Options(guarded.Address), _runner).Login("", "", "", "", "", "");
        var manifest = login.Drama!.ManifestList![0]!;
        HttpRequestMessage Get(string key) => new(HttpMethod.Get, manifest.Url)
        {
            Headers =
            {
                { "x-amz-server-side-encryption-customer-algorithm", "AES256" },
                { "x-amz-server-side-encryption-customer-key", key },
                { "x-amz-server-side-encryption-customer-key-MD5", "tjexevCKztiFDBjMzekV2g==" },
            },
        };

        await Assert.ThrowsAsync<HttpRequestException>(() => _runner.Send(Get("azI=")));
        Assert.Equal(manifest.Hash, (await _runner.Send(Get("azE="))).Headers["X-Amz-Meta-CustomHash"]);
        guarded.Fault = new() { WrongDigest = true };
        Assert.NotEqual(manifest.Hash, (await _runner.Send(Get("azE="))).Headers["x-amz-meta-customhash"]);
    }

    /// <summary>A thread that runs what is posted to it, as the player's frame loop does.</summary>
    private sealed class MainThread : SynchronizationContext
    {
        private readonly BlockingCollection<Action> _work = [];

        public static void Run(Func<Task> conversation)
        {
            var (before, main) = (Current, new MainThread());
            SetSynchronizationContext(main);
            try
            {
                var task = conversation();
                while (!task.IsCompleted)
                    main._work.Take()();
                task.GetAwaiter().GetResult();
            }
            finally
            {
                SetSynchronizationContext(before);
            }
        }

        public override void Post(SendOrPostCallback callback, object? state) => _work.Add(() => callback(state));
    }
}
