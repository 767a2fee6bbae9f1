namespace Storvane.App;

/// <summary>A small game that the menu offers beside the story.</summary>
public interface IMinigame
{
    /// <summary>The name by which the service speaks of it.</summary>
    string Name { get; }

    /// <summary>Opens the game over everything else.</summary>
    /// <param name="requestResult">
    /// Begins a play and tells how it will end. It may fail: the player has been told why by then, and can try again.
    /// </param>
    /// <param name="onRoundEnd">
    /// Called when the player has seen how the play ended. It may show a bonus film, and ends when the points are booked.
    /// </param>
    /// <param name="onExit">The game has closed.</param>
    void StartGame(Func<Task<MinigameStartResult>> requestResult, Func<Task> onRoundEnd, Action onExit);

    /// <summary>The player wants to leave. The game closes when it can, and says so through its exit action.</summary>
    void Stop();

    /// <summary>Whether a play can begin now, and otherwise when the next one can, if that is known.</summary>
    void SetAvailable(bool available, DateTimeOffset? next = null);

    /// <summary>The player's balance.</summary>
    void SetPoints(int points);
}
