namespace Storvane.Samples.Story;

/// <summary>What the local service does wrong on purpose, to see how the player copes with it.</summary>
public sealed record ServiceFault
{
    /// <summary>
    /// The header "X-Status" in place of 1: 2 for a failure, 3 when an update is needed, 4 for an expired token, 100 for maintenance.
    /// </summary>
    public string? Status { get; init; }

    /// <summary>When a maintenance ends; null when nobody knows.</summary>
    public DateTimeOffset? Until { get; init; }

    public int HttpStatus { get; init; } = 200;

    public TimeSpan Delay { get; init; }

    /// <summary>The request is taken and never answered.</summary>
    public bool IsSilent { get; init; }

    /// <summary>An operation succeeds, but its answer holds nothing.</summary>
    public bool IsEmpty { get; init; }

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
    /// Reads a fault as it is typed: its name, then perhaps where and how often it happens, as in "cut files 2". "none" ends it.
    /// </summary>
    /// <exception cref="FormatException">There is no fault of that name.</exception>
    public static ServiceFault Parse(string text)
    {
        var words = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        var fault = words.FirstOrDefault() switch
        {
            "none" => new ServiceFault { Times = 0 },
            "silence" => new ServiceFault { IsSilent = true },
            "error" => new ServiceFault { HttpStatus = 500 },
            "refusal" => new ServiceFault { Status = "2" },
            "expired" => new ServiceFault { Status = "4" },
            "update" => new ServiceFault { Status = "3" },
            "maintenance" => new ServiceFault { Status = "100", Until = DateTimeOffset.Now.AddHours(1) },
            "closed" => new ServiceFault { Status = "100" },
            "empty" => new ServiceFault { IsEmpty = true },
            "cut" => new ServiceFault { IsCut = true },
            "digest" => new ServiceFault { WrongDigest = true },
            _ => throw new FormatException(
                "Faults are none, silence, error, refusal, expired, update, maintenance, closed, empty, cut and digest."),
        };
        // A number with six digits is the code of an operation, a shorter one says how often.
        foreach (var word in words.Skip(1))
            fault = word.Length < 6 && int.TryParse(word, out var times) ? fault with { Times = times } : fault with { Where = word };
        return fault;
    }
}
