using Xunit;

namespace Storvane.App.Tests;

public sealed class MinigameRegistryTests
{
    [Fact]
    public void AGameRunsUntilItSaysThatItHasClosed()
    {
        var (registry, game, exits) = (new MinigameRegistry(), new Game("slot"), 0);
        registry.Register(game);
        registry.Register(new Game("slot"));
        registry.Register(new Game("cards"));
        Assert.Equal(["slot", "cards"], registry.GetNames());

        registry.SetPoints(250);
        Start("dice");
        Start(null);
        Assert.False(registry.IsPlaying);
        Start("slot");
        Assert.Equal(250, game.Points);

        // A game in the middle of something closes later.
        registry.Stop();
        Assert.True(registry.IsPlaying);
        game.Exit!();
        Assert.False(registry.IsPlaying);
        Assert.Equal(1, exits);

        void Start(string? name) => registry.StartGame(name, null!, null!, () => exits++);
    }

    private sealed class Game(string name) : IMinigame
    {
        public string Name => name;
        public int Points { get; private set; }
        public Action? Exit { get; private set; }

        public void StartGame(Func<Task<MinigameStartResult>> requestResult, Func<Task> onRoundEnd, Action onExit) => Exit = onExit;

        public void Stop() { }

        public void SetAvailable(bool available, DateTimeOffset? next = null) { }

        public void SetPoints(int points) => Points = points;
    }
}
