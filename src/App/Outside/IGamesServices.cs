namespace Storvane.App;

/// <summary>The platform's own accounts for players.</summary>
public interface IGamesServices
{
    void Activate();

    /// <summary>The player who is signed in; null while nobody is.</summary>
    string? PlayerId { get; }

    /// <summary>False when the player refuses or can't be asked.</summary>
    Task<bool> Authenticate();
}
