using Storvane.Host;

namespace Storvane.App;

/// <summary>The minigames that there are, by name, and the one that runs.</summary>
public sealed class MinigameRegistry
{
    private readonly OrderedDictionary<string, IMinigame> _games = [];
    private IMinigame? _running;
    private int _points;

    /// <summary>In the order in which they were registered.</summary>
    public IReadOnlyList<string> GetNames() => [.. _games.Keys];

    public bool IsPlaying => _running is not null;

    public void Register(IMinigame game)
    {
        if (!_games.TryAdd(game.Name, game))
            Log.Error($"Error: minigame {game.Name} is already registered at Minigames");
    }

    /// <summary>Opens a game, if there is one of that name. For the actions see <see cref="IMinigame.StartGame"/>.</summary>
    public void StartGame(string? name, Func<Task<MinigameStartResult>> requestResult, Func<Task> onRoundEnd, Action onExit)
    {
        if (name is null || !_games.TryGetValue(name, out var game))
            return;
        _running = game;
        game.StartGame(requestResult, onRoundEnd, () =>
        {
            _running = null;
            onExit();
        });
        game.SetPoints(_points);
    }

    /// <summary>For the back key. The game runs on until it says that it has closed: it may be in the middle of something.</summary>
    public void Stop() => _running?.Stop();

    public void SetAvailable(bool available, DateTimeOffset? next = null)
    {
        foreach (var game in _games.Values)
            game.SetAvailable(available, next);
    }

    public void SetPoints(int points)
    {
        _points = points;
        foreach (var game in _games.Values)
            game.SetPoints(points);
    }
}
