/*
 * Turns the traffic between player and service into kinds of files. Damaged replies reach an
 * ApiClient through a FakeService, while a damaged request goes over HTTP to a LocalService; the
 * manifest and the saved place are parsed directly. A ServiceException is how the client refuses a
 * reply and counts as unread, but any other exception goes on to the bench as a complaint.
 */
using System.Net;
using System.Text;
using Storvane.App;
using Storvane.Player;
using Storvane.Samples.Story;
using Storvane.Service;
using Storvane.Service.Tests;

namespace Storvane.Bench;

/// <summary>What a service sends to the player, and what anybody may send to the service on this machine.</summary>
internal static class ServiceFiles
{
    public static IEnumerable<FileKind> All =>
    [
        Reply("start", Sample.Startup, client => client.Login("", "", "", "", "", "")),
        Reply("progress", new ProgressLoadReply(
            new(1, 2, 3, 1, 5, 6, "e", "u"),
            [new(7, 70, 1, 1, 2, 5, 1, 1, "2030-05-01", 3, "1", "{}"), null],
            [new(7, "Mira", "1")],
            [new(1, "peek", 0, 7, 70, 1, 1, 0, 1)],
            new(true, 1, 2, 3)), client => client.LoadGameProgress(7, 70, 1, 1)),
        Reply("texts", new I18NReply(new(1, "2", [new("OK", "はい"), new("NO", "いいえ"), null])), client => client.RequestI18N(1)),
        Reply("files", new ResourcesListReply([new("u", null, "h", "k", 5), new("v", null, "i", "k", 6)]),
            client => client.DownloadResourcesList(7, "p", ["h"])),
        new("token", """{"access_token":"t1","token_type":"Bearer","expires_in":60}"""u8.ToArray(), file =>
            Ask(new FakeService { TokenReply = Encoding.UTF8.GetString(file) }, client => client.GetUserStatus())),
        new("manifest", Sample.Manifest, file =>
            ContentManifest.Parse(ResourceProvider.DecodeText(file, file.Length), _ => { })?.CollectAssets() is [_, ..]),
        new("saved place", """{"episodeId":"e1","chapterId":"c1","variables":{"a":"1"}}"""u8.ToArray(), file =>
            RecordJson.Read<SaveData>(Encoding.UTF8.GetString(file)) is not null),
        Request(),
    ];

    /// <summary>
    /// The fake gives the same bytes whatever is asked. T ties the whole reply to the type the
    /// question expects, so a mismatched pair doesn't compile.
    /// </summary>
    private static FileKind Reply<T>(string name, T whole, Func<ApiClient, Task<T>> ask) =>
        new($"reply, {name}", Codec.Encode(whole), file => Ask(new FakeService { Answer = _ => new(file) }, ask));

    private static bool Ask<T>(FakeService service, Func<ApiClient, Task<T>> ask)
    {
        try
        {
            // GetResult throws the original exception, whereas Result would wrap it in an
            // AggregateException that the catch below misses.
            return ask(service.Client()).GetAwaiter().GetResult() is not null;
        }
        catch (ServiceException)
        {
            return false;
        }
    }

    private static FileKind Request()
    {
        var story = Sample.Story();
        Call[] calls =
        [
            new(ApiCodes.UserStatus, (ApiCodes.Analytics, null)),
            new(ApiCodes.Resources) { ["drama_id"] = 7, ["package_name"] = "p", ["hash_list"] = new[] { "h1", "h2" } },
            new(ApiCodes.SaveProgress, ("drama_id", 7), ("episode_id", 70), ("chapter_id", 1), ("save_slot", 1), ("data", "{}")),
            new(ApiCodes.Analytics, ("json", """{"list":[{"id":"a1"}]}""")),
        ];
        return new("request", Codec.Encode(calls), file =>
        {
            // A new service for every file, so that what one damaged request changed in it doesn't
            // reach the next; only the story is shared.
            using var service = new LocalService(story);
            using var client = new HttpClient();
            using var token = client.PostAsync(service.TokenAddress, new FormUrlEncodedContent([new("username", "user")])).Result;
            // Cut at the quotation marks, {"access_token":"t1" gives {, access_token, : and t1, so
            // piece 3 is the token as long as it comes first in the reply.
            client.DefaultRequestHeaders.Add("Authorization", $"Bearer {token.Content.ReadAsStringAsync().Result.Split('"')[3]}");
            using var answer = client.PostAsync(service.ApiAddress, new ByteArrayContent(file)).Result;
            // An exception inside the service arrives here only as status 500, so it is thrown
            // again for the bench to notice.
            return answer.StatusCode != HttpStatusCode.InternalServerError
                ? answer.Headers.TryGetValues(ApiHeaderNames.Status, out var status) && status.Single() == "1"
                : throw new InvalidOperationException("The local service doesn't understand itself");
        });
    }
}
