using System.Net;
using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>What the local service does wrong on purpose, or as other services do, to see how the player copes with it.</summary>
public sealed record ServiceFault
{
    /// <summary>
    /// The header "X-Status" in place of 1: 2 for a failure, 3 when an update is needed, 4 for an expired token, 100 for maintenance.
    /// </summary>
    public string? Status { get; init; }

    /// <summary>When a maintenance ends; null when nobody knows.</summary>
    public DateTimeOffset? Until { get; init; }

    /// <summary>With 401 the reader's token is no longer valid, and every request with such a token gets the same answer.</summary>
    public HttpStatusCode HttpStatus { get; init; } = HttpStatusCode.OK;

    public TimeSpan Delay { get; init; }

    /// <summary>The request is taken and never answered.</summary>
    public bool IsSilent { get; init; }

    /// <summary>Changes what successful operations answer, by their codes.</summary>
    public Action<Dictionary<string, object>>? Change { get; init; }

    /// <summary>A web page comes in place of the answer, as if all were well.</summary>
    public bool IsPage { get; init; }

    /// <summary>All addresses of files that the service has named so far are refused from now on.</summary>
    public bool EndsAddresses { get; init; }

    /// <summary>The connection ends in the middle of the answer.</summary>
    public bool IsCut { get; init; }

    /// <summary>Files come with the digest of some other file.</summary>
    public bool WrongDigest { get; init; }

    /// <summary>Files come without any digest.</summary>
    public bool NoDigest { get; init; }

    /// <summary>Limits the fault to requests that contain this: "token", "files", or the code of an operation.</summary>
    public string Where { get; init; } = "";

    /// <summary>How many requests fail before the service works again.</summary>
    public int Times { get; init; } = int.MaxValue;

    /// <summary>
    /// Reads a fault as it is typed: its name, then perhaps where and how often it happens, as in "cut files 2". "none" ends it. After
    /// "without" comes the code of what is missing, as in "without 050001 010001": the balances, in the answer to a login.
    /// </summary>
    /// <exception cref="FormatException">There is no fault of that name.</exception>
    public static ServiceFault Parse(string text)
    {
        var words = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        var fault = words switch
        {
            ["none", ..] => new ServiceFault { Times = 0 },
            ["silence", ..] => new ServiceFault { IsSilent = true },
            ["error", ..] => new ServiceFault { HttpStatus = HttpStatusCode.InternalServerError },
            ["denied", ..] => new ServiceFault { HttpStatus = HttpStatusCode.Unauthorized },
            ["refusal", ..] => new ServiceFault { Status = "2" },
            ["expired", ..] => new ServiceFault { Status = "4" },
            ["update", ..] => new ServiceFault { Status = "3" },
            ["maintenance", ..] => new ServiceFault { Status = "100", Until = DateTimeOffset.Now.AddHours(1) },
            ["closed", ..] => new ServiceFault { Status = "100" },
            ["empty", ..] => new ServiceFault { Change = answers => answers.Clear() },
            ["without", var code, ..] => new ServiceFault { Change = answers => answers.Remove(code) },
            ["titles", ..] => new ServiceFault { Change = GiveOddTitles },
            ["cut", ..] => new ServiceFault { IsCut = true },
            ["page", ..] => new ServiceFault { IsPage = true },
            ["digest", ..] => new ServiceFault { WrongDigest = true },
            ["moved", ..] => new ServiceFault { EndsAddresses = true, Times = 1 },
            _ => throw new FormatException(
                "Faults are none, silence, error, denied, refusal, expired, update, maintenance, closed, empty, without, titles, cut, " +
                "page, digest and moved."),
        };
        // A number with six digits is the code of an operation, a shorter one says how often.
        foreach (var word in words.Skip(1))
            fault = word.Length < 6 && int.TryParse(word, out var times) ? fault with { Times = times } : fault with { Where = word };
        return fault;
    }

    /// <summary>Names languages in a way that can't be the name of a folder.</summary>
    private static void GiveOddTitles(Dictionary<string, object> answers)
    {
        if (answers.GetValueOrDefault(ApiCodes.Languages) is LanguageInfo[] languages)
            answers[ApiCodes.Languages] = languages.Select(language => language with { Title = $"{language.Title} / " }).ToArray();
    }
}
