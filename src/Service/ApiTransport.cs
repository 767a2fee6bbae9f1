using System.Globalization;
using System.Net;
using System.Net.Http.Headers;
using System.Text;
using System.Text.Json;

namespace Storvane.Service;

/// <summary>
/// Posts encoded requests to the service's one address. It fetches the access token by itself, and repeats
/// a request that got no answer after one second and after two more.
/// </summary>
public sealed class ApiTransport(ServiceOptions options, RequestRunner runner)
{
    private const int MaxRepeats = 2;

    private string? _token;

    /// <param name="once">Not to be repeated if the service may have received it and only the answer got lost.</param>
    /// <exception cref="ServiceException">No answer came, or the service's verdict is not a success.</exception>
    public async Task<HttpReply> Send(
        byte[] body, IReadOnlyCollection<KeyValuePair<string, string>> headers, bool once, CancellationToken cancellation = default)
    {
        HttpReply? reply = null;
        for (var repeat = 1; reply is null; repeat++)
        {
            try
            {
                reply = await Post(body, headers, cancellation);
            }
            catch (ServiceException failure) when (repeat <= MaxRepeats && !(once && failure.IsInDoubt))
            {
                await Task.Delay(TimeSpan.FromSeconds(repeat), options.Clock, cancellation);
            }
        }
        CheckStatus(reply.Headers);
        return reply;
    }

    private async Task<HttpReply> Post(
        byte[] body, IReadOnlyCollection<KeyValuePair<string, string>> headers, CancellationToken cancellation)
    {
        _token ??= await RequestToken(cancellation);
        if (_token is null)
            throw new ServiceException(ResponseStatus.Unauthorized, "Oauth failed");

        using var request = new HttpRequestMessage(HttpMethod.Post, options.ApiAddress) { Content = new ByteArrayContent(body) };
        request.Content.Headers.ContentType = new MediaTypeHeaderValue("application/x-msgpack");
        request.Headers.Accept.Add(new MediaTypeWithQualityHeaderValue("application/json"));
        request.Headers.Authorization = new AuthenticationHeaderValue("Bearer", _token);
        foreach (var (name, value) in headers)
            request.Headers.TryAddWithoutValidation(name, IsPlain(value) ? value : Uri.EscapeDataString(value));

        try
        {
            return await runner.Send(request, cancellation);
        }
        catch (HttpRequestException refusal) when (refusal.StatusCode == HttpStatusCode.Unauthorized)
        {
            // Some services say so what others say with their verdict.
            return new HttpReply([], new Dictionary<string, string> { [ApiHeaderNames.Status] = $"{ResponseStatus.Unauthorized:D}" });
        }
        catch (HttpRequestException failure)
        {
            throw new ServiceException(ResponseStatus.NetworkError, failure.Message, inner: failure);
        }
    }

    private void CheckStatus(IReadOnlyDictionary<string, string> headers)
    {
        var text = headers.GetValueOrDefault(ApiHeaderNames.Status);
        if (string.IsNullOrEmpty(text))
            return;
        if (!int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ||
            !Enum.IsDefined((ResponseStatus)number))
            throw new ServiceException(ResponseStatus.InvalidResponse, $"Incorrect X_RESPONSE_STATUS: {text}", headers);

        var status = (ResponseStatus)number;
        if (status == ResponseStatus.Unauthorized)
            _token = null;
        if (status != ResponseStatus.Success)
            throw new ServiceException(status, $"X_RESPONSE_STATUS: {status}", headers);
    }

    private async Task<string?> RequestToken(CancellationToken cancellation)
    {
        using var request = new HttpRequestMessage(HttpMethod.Post, options.TokenAddress)
        {
            Content = new FormUrlEncodedContent(
            [
                new("grant_type", "password"),
                new("client_id", "2"),
                new("client_secret", options.ClientSecret),
                new("username", options.UserName),
                new("password", options.Password),
                new("package_name", options.PackageName),
                new("app_type_id", options.AppType.ToString("D")),
                new("scope", "*"),
            ]),
        };
        try
        {
            return ReadToken((await runner.Send(request, cancellation)).Body);
        }
        catch (HttpRequestException failure)
        {
            options.LogWarning(failure.Message);
        }
        catch (Exception failure) when (failure is JsonException or InvalidDataException)
        {
            options.LogError(failure.Message);
        }
        return null;
    }

    private static string ReadToken(byte[] body)
    {
        var reply = JsonSerializer.Deserialize<TokenReply>(body, TokenReply.Format);
        return reply switch
        {
            { Error: { } error } => throw new InvalidDataException($"Oauth error: {error}"),
            { AccessToken: { } token, ExpiresIn: not null } when IsPlain(token) => token,
            _ => throw new InvalidDataException("Oauth reply has no usable token or no lifetime"),
        };
    }

    private static bool IsPlain(string value) => Ascii.IsValid(value) && !value.Any(char.IsControl);

    private sealed record TokenReply(JsonElement? Error, string? AccessToken, int? ExpiresIn)
    {
        public static readonly JsonSerializerOptions Format = new(JsonSerializerDefaults.Web)
        {
            PropertyNamingPolicy = JsonNamingPolicy.SnakeCaseLower,
        };
    }
}
