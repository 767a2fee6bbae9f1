using Storvane.Service;

namespace Storvane.Samples.Story;

internal sealed partial class LocalAccount
{
    private static readonly ExchangeEntry[] ExchangeList =
    [
        .. Offers.Exchanges.Select((offer, place) =>
            new ExchangeEntry(place + 1, offer.Gives, offer.Amount, offer.Takes, offer.Price, "", "")),
    ];

    /// <summary>If this machine's clock was ahead once, all waits would last until then. None may be longer than it is from now.</summary>
    private void ShortenWaits()
    {
        state.NextTicket = Math.Min(state.NextTicket, After(Offers.TicketComesBackAfter));
        state.NextFilm = Math.Min(state.NextFilm, After(Offers.NextFilmAfter));
        state.NextRounds = Math.Min(state.NextRounds, After(Offers.NextRoundsAfter));
        state.LastDay = Math.Min(state.LastDay, Today);
    }

    /// <summary>Tickets come back one by one until there are enough.</summary>
    private void ExpectTicket()
    {
        if (state.Balances[AssetGroup.Ticket] >= Offers.MostFreeTickets)
            state.NextTicket = 0;
        else if (state.NextTicket == 0)
            state.NextTicket = After(Offers.TicketComesBackAfter);
    }

    /// <summary>Gives all tickets that have come back since the last time. False when there are none.</summary>
    private bool RefillTickets()
    {
        var before = state.Balances[AssetGroup.Ticket];
        while (state.NextTicket > 0 && state.NextTicket <= Now)
        {
            state.NextTicket += (int)Offers.TicketComesBackAfter.TotalSeconds;
            Add(AssetGroup.Ticket, 1);
        }
        return state.Balances[AssetGroup.Ticket] > before;
    }

    private bool RewardFilm()
    {
        if (state.NextFilm > Now)
            return false;
        state.NextFilm = After(Offers.NextFilmAfter);
        Add(AssetGroup.Point, Offers.PointsForAFilm);
        return true;
    }

    private MinigameStatus MinigameStatus()
    {
        if (state.NextRounds <= Now && state.RoundsPlayed >= Offers.Rounds)
            state.RoundsPlayed = 0;
        var isAvailable = state.RoundsPlayed < Offers.Rounds;
        return new(story.Minigame, isAvailable, isAvailable, isAvailable ? 0 : state.NextRounds);
    }

    private MinigameResult PlayMinigame()
    {
        if (!MinigameStatus().IsAvailable)
            throw new InvalidOperationException("The minigame has a rest");
        if (++state.RoundsPlayed == Offers.Rounds)
            state.NextRounds = After(Offers.NextRoundsAfter);

        var drawn = luck.Next(Offers.Outcomes.Sum(outcome => outcome.Chance));
        var (_, prize, points) = Offers.Outcomes.First(outcome => (drawn -= outcome.Chance) < 0);
        Add(AssetGroup.Point, state.LastWin = points);
        var next = MinigameStatus();
        return new(points, prize, points > 0 ? Offers.TimesMoreForAFilm : 0, null, next.IsAvailable, next.AvailableAt);
    }

    private MinigameAdBonusResult RewardFilmAfterMinigame()
    {
        var points = state.LastWin * Offers.TimesMoreForAFilm;
        state.LastWin = 0;
        Add(AssetGroup.Point, points);
        return new(points);
    }

    private StoreProduct[] Packs() =>
    [
        .. Offers.Packs.Select((pack, place) => new StoreProduct(
            place + 1, pack.Gives, Language.Texts.GetValueOrDefault(pack.Title), "", pack.Id, $"${pack.Dollars}", pack.Amount, pack.Bonus,
            pack.Featured)),
    ];

    /// <summary>Credits each receipt only once. Its text contains the id of the pack that was bought.</summary>
    private string[] Credit(string receipt)
    {
        if (!state.Receipts.Contains(receipt))
        {
            var pack = Offers.Packs.First(pack => receipt.Contains(pack.Id));
            Add(pack.Gives, pack.Amount + pack.Bonus);
            state.Receipts.Add(receipt);
        }
        return [$"T{state.Receipts.IndexOf(receipt) + 1}"];
    }

    private void Exchange(int id)
    {
        var offer = ExchangeList.First(offer => offer.AssetId == id);
        Add(offer.ExAssetGroupId, -offer.ExAssetNum);
        Add(offer.AssetGroupId, offer.AssetNum);
    }

    private int After(TimeSpan pause) => Now + (int)pause.TotalSeconds;
}
