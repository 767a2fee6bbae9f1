using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>
/// Everything that the local service gives and takes, with its prices and times. Titles are keys of the application's texts.
/// </summary>
internal static class Offers
{
    // What a new reader begins with, and what comes by itself.
    public const int FirstRubies = 5, FirstTickets = 3, FirstPoints = 100;
    public const int RubiesEachDay = 2;
    public const int RubiesForAChapter = 1; // when it is read to its end for the first time
    public const int MostFreeTickets = 5;
    public static readonly TimeSpan TicketComesBackAfter = TimeSpan.FromMinutes(3);

    // What reading costs. A season's first chapter is free.
    public const int TicketsForNextChapter = 1, TicketsForRestart = 1;

    // Films that are watched for points.
    public const int PointsForAFilm = 30;
    public static readonly TimeSpan NextFilmAfter = TimeSpan.FromMinutes(5);

    /// <summary>What the platform's store sells for money. Receipts are searched for the ids, so none may be part of another.</summary>
    public static readonly (string Id, string Title, AssetGroup Gives, int Amount, int Bonus, decimal Dollars, bool Featured)[] Packs =
    [
        ("storvane.rubies.handful", "PACK_RUBIES_HANDFUL", AssetGroup.Ruby,    10,  0, 0.99m, false),
        ("storvane.rubies.pocket",  "PACK_RUBIES_POCKET",  AssetGroup.Ruby,    50, 10, 3.99m, true),
        ("storvane.rubies.chest",   "PACK_RUBIES_CHEST",   AssetGroup.Ruby,   120, 40, 7.99m, false),
        ("storvane.tickets.day",    "PACK_TICKETS_DAY",    AssetGroup.Ticket,   5,  0, 0.99m, false),
        ("storvane.tickets.week",   "PACK_TICKETS_WEEK",   AssetGroup.Ticket,  20,  5, 2.99m, true),
    ];

    /// <summary>What one currency buys of another.</summary>
    public static readonly (int Amount, AssetGroup Gives, int Price, AssetGroup Takes)[] Exchanges =
    [
        (1, AssetGroup.Ticket,  60, AssetGroup.Point),
        (2, AssetGroup.Ticket,   1, AssetGroup.Ruby),
        (5, AssetGroup.Ticket, 250, AssetGroup.Point),
        (2, AssetGroup.Ruby,   150, AssetGroup.Point),
    ];

    /// <summary>Choices in the story that are paid for once. The keys are those of the script.</summary>
    public static readonly (string Key, int Season, int Chapter, int Rubies)[] Choices =
    [
        ("peek", 1, 1, 1),
    ];

    public static IEnumerable<string> ChoicesIn(int season) =>
        Choices.Where(choice => choice.Season == season).Select(choice => choice.Key);

    // The minigame: some rounds, then a rest.
    public const string Minigame = "slot";
    public const int Rounds = 3;
    public static readonly TimeSpan NextRoundsAfter = TimeSpan.FromMinutes(10);

    /// <summary>A round's outcomes out of a hundred. Prizes are the symbols from the first to the fifth, or 0.</summary>
    public static readonly (int Chance, int Prize, int Points)[] Outcomes =
    [
        (40, 0,   0),
        (25, 1,  20),
        (16, 2,  40),
        (10, 3,  80),
        ( 6, 4, 150),
        ( 3, 5, 500),
    ];

    /// <summary>How many times the points of a won round are given once more for a film.</summary>
    public const int TimesMoreForAFilm = 1;

    /// <summary>Shown when the reader comes for the first time.</summary>
    public static readonly (string Title, string Text, string Picture) Announcement =
        ("WELCOME_TITLE", "WELCOME_TEXT", "pictures/festival.png");

    /// <summary>Shown at one of the moments "launch", "start", "menu", "back" and "slot"; leads to a page of the service.</summary>
    public static readonly (string Page, string Picture, string Moment) Banner = ("WRITE", "pictures/invitation.png", "slot");
}
