/*
 * Runs ApiClient against a LocalService over HTTP and follows a player through signing in,
 * reading, shopping, games and chat, then through faults and refused requests. The constructor
 * calls Start, which creates the service and a client for its address; a test can dispose of the
 * service and call Start again to see what outlives a restart. The service takes its time from
 * _clock, which moves only when a test sets it, so waits of hours or days are checked without
 * waiting.
 */
using System.Collections.Concurrent;
using System.Text;
using System.Text.Json;
using Storvane.Host;
using Storvane.Samples.Story;
using Xunit;

namespace Storvane.Service.Tests;

public sealed class LocalServiceTests : IDisposable
{
    /// <summary>
    /// Supplies the client's options, log and hurried clock. It isn't attached to _runner, so its
    /// own answers play no part here.
    /// </summary>
    private readonly FakeService _test = new();
    private readonly ServedStory _story = Sample.Story();
    private readonly RequestRunner _runner = new(1);
    private readonly Clock _clock = new();
    private LocalService _service;
    private ApiClient _client;

    public LocalServiceTests() => Start();

    public void Dispose()
    {
        // The folder goes last, because the service works in it until it is disposed of.
        _runner.Dispose();
        _service.Dispose();
        Directory.Delete(_story.Folder, recursive: true);
    }

    [Fact]
    public async Task ProgressAndPurchasesAreKeptUntilTheNextDay()
    {
        // Signing in, and the way to the content.
        var languages = (await _client.DownloadLanguageList("test.tram")).Languages!;
        Assert.Equal(["English", "日本語"], languages.Select(language => language!.Title));
        Assert.Equal(2, (await _client.SetLanguage(2)).Status!.Lang);
        Assert.Equal([new("OK", "はい")], (await _client.RequestI18N(2)).Bundle!.Texts);
        await _client.SetLanguage(1);
        Assert.Contains(new I18NEntry("LINK", $"{_service.Address}page"), (await _client.RequestI18N(1)).Bundle!.Texts!);

        var login = await Login();
        // A new account gets its first rubies and the bonus of the day in the same reply, so the
        // status already shows the sum of both.
        Assert.Equal((true, Offers.RubiesEachDay, Offers.FirstRubies + Offers.RubiesEachDay),
            (login.Account!.IsNewUser, login.Account.Bonus!.Ruby, login.Status!.Ruby));
        var manifest = Assert.Single(login.Drama!.ManifestList!)!;
        var text = Encoding.UTF8.GetString((await Get(manifest.Url)).Body);
        var data = ContentManifest.Parse(text, _test.Log.Add)!.CollectAssets().Single();
        // Of the two hashes one is unknown to the service. It is left out of the reply instead of
        // failing the request, so Single still holds.
        var resource = Assert.Single((await _client.DownloadResourcesList(7, "test.tram", [data.Hash!, "unknown"])).Resources!)!;
        Assert.Equal("drama", Encoding.UTF8.GetString((await Get(resource.Url)).Body));

        // Reading: a choice that costs a ruby, a chapter's end, and the next chapter for a ticket, each of them paid once.
        Assert.Empty((await _client.LoadGameProgress(7, 70, 1, 1)).Saves!);
        await _client.SaveGameProgress(new(7, 70, 1, 1, 5, 1, "{\"a\":1}"), "Mira", 1, 1);
        var choice = Offers.Choices[0];
        // The same choice is bought twice. The balance falls by its price once and the count stays
        // at 1, so a request that is sent again costs nothing.
        await _client.RequestLocalPurchase(choice.Key, 1, 7, 70, choice.Chapter);
        var paid = await _client.RequestLocalPurchase(choice.Key, 1, 7, 70, choice.Chapter);
        Assert.Equal((login.Status.Ruby - choice.Rubies, 1), (paid.Status!.Ruby, paid.LocalProducts![0]!.PurchasedCount));
        var end = await _client.EndChapter(new(7, 70, 1, 1, 9, 1, "{\"a\":2}"));
        Assert.Equal((Offers.RubiesForAChapter, paid.Status.Ruby + Offers.RubiesForAChapter), (end.Result!.Bonus!.Ruby, end.Status!.Ruby));
        // The same chapter's end is reported again and pays 0.
        Assert.Equal(0, (await _client.EndChapter(new(7, 70, 1, 1, 9, 1, "{\"a\":2}"))).Result!.Bonus!.Ruby);
        // The next chapter is loaded twice, and the second reply is checked: its tickets would be
        // lower by twice the price if the chapter were charged again.
        await _client.LoadGameProgress(7, 70, 2, 1);
        var next = await _client.LoadGameProgress(7, 70, 2, 1);
        Assert.Equal(end.Status.Ticket - Offers.TicketsForNextChapter, next.Status!.Ticket);
        await _client.SaveGameProgress(new(7, 71, 2, 1, 1, 1, "{}"), "Mira", 1, 1);

        // A restart on the following day. The old service is disposed of before a new one opens
        // the same folder, and what the replies below still know must have been stored there.
        _service.Dispose();
        _clock.Time += TimeSpan.FromDays(1);
        Start();

        var again = await Login();
        // next holds the last ruby balance read before the restart, so the bonus of the new day
        // has to be the only change.
        Assert.Equal((false, next.Status.Ruby + Offers.RubiesEachDay, login.Status.Identifier),
            (again.Account!.IsNewUser, again.Status!.Ruby, again.Status.Identifier));
        var progress = await _client.LoadGameProgress(7, 70, 1, 1);
        // Progress holds one place for each episode and not one for each save. Episode 70 comes
        // back in chapter 2 with the data sent at the chapter's end, which has replaced the
        // earlier data where a was 1.
        Assert.Equal([(70, 1, 2, "{\"a\":2}"), (71, 2, 1, "{}")],
            progress.Saves!.Select(place => (place!.EpisodeId, place.StoryId, place.ChapterId, place.Data!)));
        Assert.Equal(("Mira", 1), (progress.Nicknames![0]!.Nickname, progress.LocalProducts![0]!.PurchasedCount));
        await _client.ResetGameProgress(7, 70, 1);
        Assert.Equal([71], (await _client.LoadGameProgress(7, 70, 1, 1)).Saves!.Select(place => place!.EpisodeId));
        // The log collects the client's warnings and errors and the complaints of
        // ContentManifest.Parse, so none of the steps above may have succeeded with a warning.
        Assert.Empty(_test.Log);
    }

    [Fact]
    public async Task TicketsFilmsAndRoundsComeBackWithTime()
    {
        var status = (await Login()).Status!;
        Assert.Equal((Offers.FirstTickets, Now(Offers.TicketComesBackAfter)), (status.Ticket, status.FreeTicketTimeStamp));
        Assert.False((await _client.RequestTicketRefill()).Refilled);
        // Exactly the waiting time passes, so the moment itself already counts as due. The next
        // ticket is then timed from this moment.
        _clock.Time += Offers.TicketComesBackAfter;
        var refill = await _client.RequestTicketRefill();
        Assert.Equal((true, status.Ticket + 1, Now(Offers.TicketComesBackAfter)),
            (refill.Refilled, refill.Status!.Ticket, refill.Status.FreeTicketTimeStamp));
        // A day is long enough to reach the ceiling. The count stops at MostFreeTickets, and a
        // time stamp of 0 says that no further ticket is on its way.
        _clock.Time += TimeSpan.FromDays(1);
        refill = await _client.RequestTicketRefill();
        Assert.Equal((Offers.MostFreeTickets, 0), (refill.Status!.Ticket, refill.Status.FreeTicketTimeStamp));

        Assert.True((await _client.RequestVideoBonus()).Granted);
        Assert.False((await _client.RequestVideoBonus()).Granted);
        _clock.Time += Offers.NextFilmAfter;
        Assert.True((await _client.RequestVideoBonus()).Granted);

        // The points are added up beside the service, so the status after the last round has to
        // match the sum of the single results.
        var points = (await _client.GetUserStatus()).Status!.Point;
        MinigameStartReply round = null!;
        for (var played = 0; played < Offers.Rounds; played++)
        {
            round = await _client.RequestMinigameStart();
            points += round.Result!.Point;
            // The test doesn't know which prize will come. It compares prize and points as a pair,
            // so a prize with the points of another one would fail.
            Assert.Contains(Offers.Outcomes, outcome => (outcome.Prize, outcome.Points) == (round.Result.Prize, round.Result.Point));
        }
        Assert.Equal((points, false, Now(Offers.NextRoundsAfter)),
            (round.Status!.Point, round.Result!.IsAvailable, round.Result.AvailableAt));
        // The bonus pays the last round's points again, multiplied by Ad: with 10 points and a
        // factor of 2 the balance would rise by 20.
        Assert.Equal(points + round.Result.Point * round.Result.Ad, (await _client.RequestMinigameAdBonus()).Status!.Point);
        await Assert.ThrowsAsync<ServiceException>(() => _client.RequestMinigameStart());
        _clock.Time += Offers.NextRoundsAfter;
        Assert.True((await Login()).Minigame!.IsAvailable);
    }

    [Fact]
    public async Task AClockThatWasAheadOnceHoldsNothingBack()
    {
        var usual = _clock.Time;
        // The sign-in, the film and the rounds are all stored with times thirty days ahead.
        _clock.Time += TimeSpan.FromDays(30);
        await Login();
        await _client.RequestVideoBonus();
        for (var round = 0; round < Offers.Rounds; round++)
            await _client.RequestMinigameStart();

        // With the clock set back, the stored times lie far in the future. Each wait is expected
        // to be its usual length from now; taken as stored, they would hold the player back for
        // another month.
        _clock.Time = usual;
        var login = await Login();
        Assert.Equal(
            (Now(Offers.TicketComesBackAfter), Now(Offers.NextFilmAfter), Now(Offers.NextRoundsAfter)),
            (login.Status!.FreeTicketTimeStamp, login.Status.VideoBonusTimeStamp, login.Minigame!.AvailableAt));
        // This is still 29 days before the first sign-in, yet the daily bonus is due. A service
        // that waits for a day later than the stored one would fail here.
        _clock.Time += TimeSpan.FromDays(1);
        Assert.Equal(Offers.RubiesEachDay, (await Login()).Account!.Bonus!.Ruby);
    }

    [Fact]
    public async Task TheShopGivesWhatWasPaidForOnce()
    {
        var login = await Login();
        var pack = login.StoreProducts![1]!;
        // The receipt is JSON whose Payload is JSON again, written as a string, hence the escaped
        // quotes. With two dollar signs only double braces insert a value, and single braces stay
        // text.
        var receipt = $$"""{"Payload":"{\"productId\":\"{{pack.StoreProductId}}\"}"}""";
        var purchase = await _client.RequestPurchase(receipt, "USD", 3.99m);
        var repeated = await _client.RequestPurchase(receipt, "USD", 3.99m);
        // The receipt was sent twice, but amount and bonus are credited once, and the repeated
        // request returns the same transaction ids.
        Assert.Equal(login.Status!.Ruby + pack.Amount + pack.Bonus, repeated.Status!.Ruby);
        Assert.Equal(purchase.TransactionIds, repeated.TransactionIds);
        await _client.CompletePurchase(purchase.TransactionIds);

        var offers = login.Exchanges!.OfType<ExchangeEntry>().ToList();
        var before = repeated.Status;
        Task<UserStatusReply> Exchange(ExchangeEntry offer) =>
            _client.RequestExchange(offer.AssetId, offer.AssetNum, offer.ExAssetGroupId, offer.ExAssetNum);
        var after = (await Exchange(offers.First(offer => offer.ExAssetNum < before.Point))).Status!;
        // Uses offers[0] for the offer picked above, so the first entry has to be the one the
        // player can afford, and it has to trade points for tickets.
        Assert.Equal((before.Point - offers[0].ExAssetNum, before.Ticket + offers[0].AssetNum), (after.Point, after.Ticket));
        await Assert.ThrowsAsync<ServiceException>(() => Exchange(offers.First(offer => offer.ExAssetNum > after.Point)));
        // The status is compared as a whole, so the refused exchange must not have changed any
        // member of it.
        Assert.Equal(after, (await _client.GetUserStatus()).Status);

        _service.Credit("user", 100);
        Assert.Equal(after.Point + 100, (await _client.GetUserStatus()).Status!.Point);
    }

    [Theory]
    [InlineData("tomo", ChatMessageType.Chat, "Hi", "You are up late as well.", false, false)]
    [InlineData("gate", ChatMessageType.YesNo, "I know!", "Come in.", true, true)]
    [InlineData("gate", ChatMessageType.YesNo, "No, thanks", "Then don’t.", false, true)]
    [InlineData("gate", ChatMessageType.YesNo, "Yes and no", "Yes or no?", false, false)]
    [InlineData("gate", ChatMessageType.YesNo, "Who wants to know?", "Yes or no?", false, false)]
    public async Task CharactersAnswer(string profile, ChatMessageType type, string said, string answer, bool yes, bool finished)
    {
        var reply = (await _client.RequestAIChat(7, "c", "5", profile, type, 1, said)).Answer!;

        Assert.Equal((answer, yes, finished), (reply.Message, reply.YesNo, reply.Finished));
        // The first chat reply leaves the conversation open, and the same request sent again ends
        // it, so the service remembers the conversation between requests.
        if (type == ChatMessageType.Chat)
            Assert.True((await _client.RequestAIChat(7, "c", "5", profile, type, 1, said)).Answer!.Finished);
    }

    [Fact]
    public async Task AnAccountOpensWithItsOwnPasswordOnly()
    {
        // The first sign-in has to come before the stranger, so that the account exists with its
        // password. The stranger uses the same user name and differs in the password alone.
        await Login();
        var stranger = new ApiClient(_test.Options(_service.Address, password: "guess"), _runner);

        Assert.Equal("Oauth failed", (await Assert.ThrowsAsync<ServiceException>(() => stranger.GetUserStatus())).Message);
    }

    /// <summary>
    /// What follows a fault's name can change the outcome: error and denied alone end in a failure,
    /// while "error 060001 2" and "denied 060001 1" end fine. The outcome is only the beginning of
    /// the expected text, so "NetworkError: " matches whatever message comes after it.
    /// </summary>
    [Theory]
    [InlineData("refusal", "ServerError: X_RESPONSE_STATUS: ServerError")]
    [InlineData("update", "update")]
    [InlineData("maintenance", "maintenance with an end")]
    [InlineData("closed", "maintenance")]
    [InlineData("error", "NetworkError: ")]
    [InlineData("error 060001 2", "fine")]
    [InlineData("denied", "Unauthorized: ")]
    [InlineData("denied 060001 1", "fine")]
    [InlineData("page", "InvalidResponse: ")]
    [InlineData("without 060001", "fine")]
    [InlineData("cut", "NetworkError: ")]
    [InlineData("cut token 3", "Unauthorized: Oauth failed")]
    [InlineData("cut files", "fine")]
    [InlineData("none", "fine")]
    public async Task EveryFaultIsReportedInItsOwnWay(string fault, string outcome)
    {
        // The last writer wins. For an update or maintenance the callback sets the text, and the
        // request then has to end as cancelled, because a normal return would overwrite it with
        // "fine".
        var heard = "";
        _client.OnUpdateRequired = () => heard = "update";
        _client.OnMaintenance = notice =>
            heard = notice is { Till: > 0, Link: not null, LinkRu: not null } ? "maintenance with an end" : "maintenance";

        // The service picks up the fault from this file while it is running. The line break at the
        // end must not become part of the fault.
        File.WriteAllText(Path.Combine(_story.Folder, "service-fault"), fault + "\n");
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

        // Clearing the property is enough to end the fault, although the file is still in the
        // folder. The same client then has to get an answer, so no fault may leave it stuck.
        _service.Fault = null;
        Assert.NotNull((await _client.GetUserStatus()).Status);
    }

    /// <summary>Pages in a browser and other programs on this machine can send anything at any time.</summary>
    [Fact]
    public async Task WhatDoesntComeFromThePlayerIsRefused()
    {
        using var browser = new HttpClient();
        var read = 0;
        _service.OnRequest = _ => read++;
        var signedIn = await browser.PostAsync(_service.TokenAddress, new FormUrlEncodedContent([new("username", "user")]));
        var token = JsonDocument.Parse(await signedIn.Content.ReadAsStringAsync()).RootElement.GetProperty("access_token").GetString();
        // Prefers the X-Status header to the HTTP status, so the assertions can tell an answer of
        // the service's protocol from a plain HTTP refusal.
        async Task<string> Send(byte[] body, params (string Name, string Value)[] headers)
        {
            using var request = new HttpRequestMessage(HttpMethod.Post, _service.ApiAddress) { Content = new ByteArrayContent(body) };
            foreach (var (name, value) in headers)
                request.Headers.Add(name, value);
            using var answer = await browser.SendAsync(request);
            return answer.Headers.TryGetValues("X-Status", out var status) ? $"status {status.Single()}" : $"{answer.StatusCode}";
        }
        var player = ("Authorization", $"Bearer {token}");
        byte[] status = Codec.Encode(new[] { new Call(ApiCodes.UserStatus) }), deep = [.. Enumerable.Repeat((byte)0x91, 1_000_000)];

        // Without a token the deep body gets status 4, and with one it gets BadRequest further
        // down, so the sign-in is checked before the body is judged.
        Assert.Equal("status 4", await Send(deep));
        // The token is good here, and the Origin header alone leads to the refusal. Browsers add
        // it to a request that a page sends to another site.
        Assert.Equal("Forbidden", await Send(status, player, ("Origin", "https://pages.example")));
        Assert.Equal("RequestEntityTooLarge", await Send(new byte[2_000_000], player));
        Assert.Equal("BadRequest", await Send(deep, player));
        // None of the four refusals reached OnRequest. The check has to stand before the accepted
        // requests, which may raise the count.
        Assert.Equal(0, read);
        Assert.Equal("status 1", await Send(status, player));
        // An unknown code and an empty entry don't make the whole request fail.
        Assert.Equal("status 1", await Send(Codec.Encode(new[] { new Call("999999"), null }), player));
        // The token doesn't help when Host names another machine. A page whose own name resolves
        // to this computer would send such a header.
        Assert.Equal("NotFound", await Send(status, player, ("Host", "pages.example")));
    }

    [Fact]
    public void AnswersAndNoticesArriveOnTheCallersThread()
    {
        var thread = Environment.CurrentManagedThreadId;
        var heard = new List<int>();
        _client.OnMaintenance = _ => heard.Add(Environment.CurrentManagedThreadId);

        // Blocks this thread and runs the continuations on it. Without such a context they would
        // continue on pool threads, and the ids would differ.
        MainThread.Run(async () =>
        {
            await _client.GetUserStatus();
            heard.Add(Environment.CurrentManagedThreadId);
            _service.Fault = ServiceFault.Parse("maintenance");
            // The notice goes to OnMaintenance and the waiting call ends as cancelled. ThrowsAny
            // also accepts derived exceptions such as TaskCanceledException, which ThrowsAsync
            // would reject.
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
        // Builds a new message for each call, since HttpClient refuses to send the same message
        // twice. The calls differ in the key header alone.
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
        // The header is looked up here with other capitals than below, so the lookup has to ignore
        // case.
        Assert.Equal(manifest.Hash, (await _runner.Send(Get("azE="))).Headers["X-Amz-Meta-CustomHash"]);
        // This fault lets the file through with a digest that no longer matches the manifest.
        guarded.Fault = ServiceFault.Parse("digest");
        Assert.NotEqual(manifest.Hash, (await _runner.Send(Get("azE="))).Headers["x-amz-meta-customhash"]);
    }

    [Fact]
    public void AStoryThatCannotBeOpenedIsLogged()
    {
        var log = new ConcurrentQueue<string>();
        void Hear(LogLevel level, string line) => log.Enqueue(line);
        Log.Written += Hear;
        // The constructor must take the failed task without throwing. The handler is removed right
        // after Dispose, so the failure has to be logged by the time Dispose returns.
        new LocalService(Task.FromException<ServedStory>(new IOException("The disk is full"))).Dispose();
        Log.Written -= Hear;

        // Written is a static event that other tests running at the same time may raise too, so
        // the line is searched for among the others and not expected alone.
        Assert.Contains(log, line => line.Contains("The disk is full"));
    }

    /// <summary>
    /// The attribute tells the compiler that both fields are set when this returns, so the
    /// constructor can leave them to it.
    /// </summary>
    [System.Diagnostics.CodeAnalysis.MemberNotNull(nameof(_service), nameof(_client))]
    private void Start()
    {
        _service = new(_story, _story.Folder, _clock);
        // The client is created anew because its options hold the address of the service just
        // started; the runner and the clock stay the same.
        _client = new(_test.Options(_service.Address), _runner);
    }

    private Task<StartupReply> Login() => _client.Login("mira", "test.tram", "", "0", "desk", "DE");

    private Task<HttpReply> Get(string? address) => _runner.Send(new(HttpMethod.Get, address));

    private int Now(TimeSpan later) => (int)(_clock.Time + later).ToUnixTimeSeconds();

    private sealed class Clock : TimeProvider
    {
        public DateTimeOffset Time { get; set; } = new(2030, 5, 1, 12, 0, 0, TimeSpan.Zero);

        /// <summary>
        /// Replaces the time of day alone. Timers created from this clock still run in real time.
        /// </summary>
        public override DateTimeOffset GetUtcNow() => Time;
    }

    /// <summary>A thread that runs what is posted to it, as the player's frame loop does.</summary>
    private sealed class MainThread : SynchronizationContext
    {
        /// <summary>
        /// Continuations are posted from other threads, and Take waits until one arrives.
        /// </summary>
        private readonly BlockingCollection<Action> _work = [];

        public static void Run(Func<Task> conversation)
        {
            var (before, main) = (Current, new MainThread());
            SetSynchronizationContext(main);
            try
            {
                var task = conversation();
                // The conversation has to finish in a step run by this loop. If it completed on
                // another thread without a post, Take would wait for ever.
                while (!task.IsCompleted)
                    main._work.Take()();
                // The task is complete by now, so this doesn't block. It throws the conversation's
                // own exception, without an AggregateException around it.
                task.GetAwaiter().GetResult();
            }
            finally
            {
                // Restored even after a failure; otherwise later awaits on this thread would post
                // to a queue that is no longer emptied.
                SetSynchronizationContext(before);
            }
        }

        /// <summary>
        /// Only queues the work, and Run carries it out in the order of arrival.
        /// </summary>
        public override void Post(SendOrPostCallback callback, object? state) => _work.Add(() => callback(state));
    }
}
