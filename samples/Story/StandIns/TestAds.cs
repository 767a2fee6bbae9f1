using Storvane.App;

namespace Storvane.Samples.Story;

/// <summary>Stands in for a network of rewarded films. One is always available.</summary>
internal sealed class TestVideo(StandInLayer cards) : IRewardedVideo
{
    private const int Seconds = 5;

    public bool IsSupported => true;

    public Task<bool> Initialize(string gameId) => Task.FromResult(true);

    public Task<bool> Load(string placement) => Task.FromResult(true);

    public async Task<AdEnd> Show(string placement) => await cards.ShowFilm(Seconds) ? AdEnd.Rewarded : AdEnd.Left;
}

/// <summary>Stands in for a network of full-screen advertisements between two pages.</summary>
internal sealed class TestPages(StandInLayer cards) : IInterstitialNetwork
{
    public IInterstitial Create(string adUnit) => new Page(cards);

    private sealed class Page(StandInLayer cards) : IInterstitial
    {
        public bool IsLoaded { get; private set; }

        public Task<bool> Load() => Task.FromResult(IsLoaded = true);

        public async void Show(Action<InterstitialEvent> onEvent)
        {
            onEvent(InterstitialEvent.Paid);
            await cards.ShowFilm(0);
            onEvent(InterstitialEvent.Closed);
        }

        public void Dispose() => IsLoaded = false;
    }
}
