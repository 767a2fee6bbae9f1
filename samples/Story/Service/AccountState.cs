using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>What the service remembers of a reader. Times are Unix seconds.</summary>
internal sealed class AccountState
{
    public required string Identifier { get; init; }

    /// <summary>A hash, so that the password itself isn't stored.</summary>
    public required string PasswordDigest { get; init; }

    public Dictionary<AssetGroup, int> Balances { get; init; } = new()
    {
        [AssetGroup.Ruby] = Offers.FirstRubies,
        [AssetGroup.Ticket] = Offers.FirstTickets,
        [AssetGroup.Point] = Offers.FirstPoints,
    };

    public int Language { get; set; } = 1;

    /// <summary>The last day with a login, counted from the first day of the calendar; 0 before there was one.</summary>
    public int LastDay { get; set; }

    /// <summary>When the next free ticket comes; 0 when there are enough.</summary>
    public int NextTicket { get; set; }

    public int NextFilm { get; set; }
    public int RoundsPlayed { get; set; }
    public int NextRounds { get; set; }

    /// <summary>What the last round won, until a film has added to it.</summary>
    public int LastWin { get; set; }

    /// <summary>One place for each season, slot and language.</summary>
    public List<SaveRecord> Places { get; init; } = [];

    public Dictionary<int, string> Nicknames { get; init; } = [];
    public HashSet<string> OwnedChoices { get; init; } = [];

    /// <summary>Season and chapter, as in "1/3".</summary>
    public HashSet<string> FinishedChapters { get; init; } = [];

    /// <summary>How often the character has answered in each unfinished chat.</summary>
    public Dictionary<string, int> Chats { get; init; } = [];

    /// <summary>Receipts that have been credited. The number of a transaction is its place in this list.</summary>
    public List<string> Receipts { get; init; } = [];

    /// <summary>How often each operation was carried out, by its code.</summary>
    public Dictionary<string, int> Done { get; init; } = [];
}
