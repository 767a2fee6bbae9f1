using Storvane.Host;

namespace Storvane.App;

/// <summary>
/// Who the reader is: the two identifiers of this installation, which come back from a second copy when the
/// preferences are lost, and the player of the games service, if there is one.
/// </summary>
public sealed class UserProfileService
{
    private readonly CrashReportMetadata _crash;
    private readonly IGamesServices? _games;

    /// <param name="games">Not used unless the settings name an application for it.</param>
    public UserProfileService(
        Preferences preferences, LocalRecords records, CrashReportMetadata crash, DeploymentSettings settings, IGamesServices? games = null)
    {
        _crash = crash;
        var identity = new InstallIdentity(preferences);
        var copy = new Stored<UG>(records, "ug");
        var kept = copy.Read();
        if (kept is { u.Length: > 0, g.Length: > 0 })
            identity.Restore(kept.u, kept.g);
        UserUuid = identity.GetOrCreateUuid();
        UserGuid = identity.GetOrCreateGuid();
        if (kept is null)
            copy.Write(new UG { u = UserUuid, g = UserGuid });

        if (games is null || settings.GamesServicesAppId == "")
            return;
        _games = games;
        crash.SetGpg("in");
        games.Activate();
        crash.SetGpg("pr");
    }

    /// <summary>The account's name with the service.</summary>
    public string UserUuid { get; }

    /// <summary>The account's password with the service.</summary>
    public string UserGuid { get; }

    /// <summary>The player's id with the games service; null without one. Never fails.</summary>
    public async Task<string?> SignInGamesServices()
    {
        if (_games is null)
            return null;
        _crash.SetGpg("au");
        try
        {
            var id = !string.IsNullOrEmpty(_games.PlayerId) || await _games.Authenticate() ? _games.PlayerId : null;
            _crash.SetGpg(string.IsNullOrEmpty(id) ? "an" : id[..Math.Min(4, id.Length)]);
            return string.IsNullOrEmpty(id) ? null : id;
        }
        catch (Exception error)
        {
            Log.Warn("The games service can't sign anybody in", error);
            _crash.SetGpg("ex");
            return null;
        }
    }
}
