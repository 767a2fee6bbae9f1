using Storvane.Host;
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
}
