using Storvane.App;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>Stands in for an offer wall. Its only offer gives points for nothing.</summary>
/// <param name="credit">Gives points to the reader with this name.</param>
internal sealed class TestOfferWall(StandInLayer cards, Action<string, int> credit) : IOfferWall
{
    private const int Points = 100;

    private string? _userId;

    /// <summary>Never raised, because it is connected from the beginning.</summary>
    public event Action? Connected
    {
        add { }
        remove { }
    }

    public bool IsConnected => true;

    public void SetUserId(string userId) => _userId = userId;

    public Task<bool> RequestContent(string placement) => Task.FromResult(true);

    public async Task ShowContent(string placement)
    {
        string[] answers = [LocalizedText.Format("TEST_WALL_TAKE", Points), new LocalizedText("TEST_WALL_LEAVE")];
        if (await cards.Ask(new LocalizedText("TEST_WALL_TITLE"), new LocalizedText("TEST_WALL_TEXT"), answers) == 0)
            credit(_userId!, Points);
    }

    public void TrackPurchase(string productId, string currencyCode, double price) => Log.Info($"Offer wall: {productId} was bought");
}
