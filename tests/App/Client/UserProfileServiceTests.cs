using Storvane.Host;
using Storvane.Player;
using Xunit;

namespace Storvane.App.Tests;

public sealed class UserProfileServiceTests : IDisposable
{
    private readonly Town _town = new();

    public void Dispose() => _town.Dispose();

    [Fact]
    public void AnAccountOutlivesItsPreferences()
    {
        var machine = _town.Start();
        var before = (machine.Profile.UserUuid, machine.Profile.UserGuid);
        File.Delete(Path.Combine(machine.Folders.Data, "preferences.json"));
        var after = _town.Start().Profile;
        Assert.Equal(before, (after.UserUuid, after.UserGuid));
    }

    [Fact]
    public void DamagedPreferencesMakeNoOtherAccount()
    {
        var folders = _town.Start().Folders;
        var preferences = new Preferences(Path.Combine(folders.Data, "preferences.json"));
        preferences.Set("uuid", "mirb");
        preferences.Set("guid", Town.Password);
        var profile = new UserProfileService(
            preferences, new LocalRecords(new LocalStore(folders.Data)), new CrashReportMetadata(new CrashLog(folders.Data)),
            new DeploymentSettings(new Settings(new Dictionary<string, string>())));
        Assert.Equal((Town.Reader, Town.Password), (profile.UserUuid, profile.UserGuid));
    }
}
