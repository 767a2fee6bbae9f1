using Storvane.Player;
using Storvane.Service;

namespace Storvane.App;

/// <summary>What a login brings: the drama's structure, the service's constants, news for the menu and the balances.</summary>
public sealed record LoginResult(DramaData Drama, GameConstants Constants, LoginData Data, UserStatusView? Status);

/// <summary>What the menu shows after a login.</summary>
/// <param name="Bonus">Granted by this very login.</param>
/// <param name="AdBonus">The points that a film earns; 0 for none.</param>
/// <param name="Minigame">Null without one.</param>
/// <param name="Announcements">To be shown one after the other; "once" as trigger type means once for each installation.</param>
public sealed record LoginData(
    CurrencyAmounts Bonus, AdBonusInfo AdBonus, MinigameStatus? Minigame, bool IsPayingUser, IReadOnlyList<Trigger> Announcements);
