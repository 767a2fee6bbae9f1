/*
 * Takes the place of the network below an ApiClient: Client passes this handler to a
 * RequestRunner, so requests end in SendAsync. There each one is recorded, the token route is
 * answered with TokenReply, and the others go to Answer, which a test can replace. Options also
 * serves tests that talk to a running service, since it builds both routes from the address it is
 * given and collects warnings and errors in Log.
 */
using System.Net;

namespace Storvane.Service.Tests;

/// <summary>Answers requests within the test's own process and records them. Pauses between attempts take no time.</summary>
internal sealed class FakeService : HttpMessageHandler
{
    public List<Request> Requests { get; } = [];

    public List<string> Log { get; } = [];

    public HurriedClock Clock { get; } = new();

    /// <summary>The answer to an API request; tokens are given out in any case.</summary>
    public Func<Request, Reply> Answer { get; set; } = _ => new([0x80]);

    public string TokenReply { get; set; } = """{"access_token":"t1","token_type":"Bearer","expires_in":"60"}""";

    public ApiClient Client(IAnalyticsSource? analytics = null) =>
        new(Options(new("http://service/")), new RequestRunner(1, this), analytics);

    /// <summary>
    /// Both routes are resolved relative to the address, so it has to end in a slash: a path of v1/
    /// gives v1/api, while v1 without the slash would lose v1.
    /// </summary>
    public ServiceOptions Options(Uri address, string password = "pass") => new()
    {
        ApiAddress = new Uri(address, "api"),
        TokenAddress = new Uri(address, "token"),
        ClientSecret = "secret",
        UserName = "user",
        Password = password,
        PackageName = "test.tram",
        AppVersion = "1.2",
        LogWarning = Log.Add,
        LogError = Log.Add,
        Clock = Clock,
    };

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage message, CancellationToken cancellation)
    {
        var body = await message.Content!.ReadAsByteArrayAsync(cancellation);
        // .NET keeps the headers of the content, such as Content-Type, apart from those of the
        // request, so both are merged. Single throws if a header carries more than one value.
        var headers = message.Headers.Concat(message.Content.Headers).ToDictionary(header => header.Key, header => header.Value.Single());
        if (message.RequestUri!.AbsolutePath == "/token")
        {
            Requests.Add(new("token", System.Text.Encoding.UTF8.GetString(body), headers));
            return new(HttpStatusCode.OK) { Content = new StringContent(TokenReply) };
        }

        var request = new Request("api", JsonText.Render(body), headers);
        // Recorded before Answer runs, so Answer can count the current request in Requests, and
        // the request stays recorded even if Answer throws.
        Requests.Add(request);
        var reply = Answer(request);
        var response = new HttpResponseMessage(reply.Http) { Content = new ByteArrayContent(reply.Body) };
        foreach (var (name, value) in reply.Headers)
            response.Headers.Add(name, value);
        return response;
    }

    public sealed record Request(string Route, string Body, IReadOnlyDictionary<string, string> Headers);

    public sealed record Reply(byte[] Body, params (string Name, string Value)[] Headers)
    {
        public HttpStatusCode Http { get; init; } = HttpStatusCode.OK;
    }

    /// <summary>A clock whose timers end at once. It records how long they should have taken.</summary>
    public sealed class HurriedClock : TimeProvider
    {
        public List<double> Waits { get; } = [];

        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
        {
            Waits.Add(dueTime.TotalSeconds);
            // The timer still fires through the system's own timer, but without delay. An infinite
            // due time is replaced as well, so a timer that was created to stay idle would fire
            // here.
            return base.CreateTimer(callback, state, TimeSpan.Zero, period);
        }
    }
}
