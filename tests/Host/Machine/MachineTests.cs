using System.Text;
using Storvane.Tests;
using Xunit;

namespace Storvane.Host.Tests.Machine;

public sealed class MachineTests : IDisposable
{
    private readonly Folders _folders = new(Directory.CreateTempSubdirectory().FullName);

    [Fact]
    public void OnlyReadersWhoWereAwayAreReminded()
    {
        var (now, told) = (DateTime.UnixEpoch, new List<string>());
        var (loop, reminders) = Start();
        reminders.Schedule(1, "replaced", "", TimeSpan.FromHours(1));
        reminders.Schedule(1, "tickets", "", TimeSpan.FromHours(2));
        reminders.Schedule(2, "cancelled", "", TimeSpan.FromHours(1));
        reminders.Cancel(2);
        reminders.Schedule(3, "seen", "", TimeSpan.FromMinutes(1));
        now += TimeSpan.FromHours(1);
        loop.Update(0);
        for (var hour = 1; hour < 4; hour++)
        {
            loop.SetPaused(true);
            now += TimeSpan.FromHours(1);
            loop.SetPaused(false);
            loop.Update(0);
            told.Add($"{hour}");
        }
        reminders.Schedule(4, "week", "", TimeSpan.FromDays(7));
        now += TimeSpan.FromDays(8);
        Start();
        Start();
        Assert.Equal(["tickets", "1", "2", "3", "week"], told);

        (FrameLoop, Notifications) Start()
        {
            var loop = new FrameLoop();
            var preferences = new Preferences(Path.Combine(_folders.Data, "preferences.json"));
            return (loop, new Notifications(loop, preferences, (title, _) => told.Add(title), () => now));
        }
    }

    [Fact]
    public void DamagedRemindersDontStopTheProgram()
    {
        var preferences = new Preferences(Path.Combine(_folders.Data, "preferences.json"));
        preferences.Set("reminders", """{"1":{"Title":"tickets","Due":"2026-""");
        var shown = new List<string>();
        var reminders = new Notifications(new FrameLoop(), preferences, (title, _) => shown.Add(title));
        reminders.Schedule(1, "tickets", "", TimeSpan.Zero);
        _ = new Notifications(new FrameLoop(), preferences, (title, _) => shown.Add(title));
        Assert.Equal(["tickets"], shown);
    }

    /// <summary>Addresses come from the service and from stories; the desktop would open a program as well.</summary>
    [Theory]
    [InlineData("file:///storvane/nothing")]
    [InlineData("storvane-nothing:here")]
    public void OnlyWebAddressesAreOpened(string address)
    {
        using var log = new LogLines();
        Assert.False(Desktop.OpenAddress(address));
        Assert.Contains(log, line => line.Contains("isn't a web address"));
    }

    [Fact]
    public void ABrokenSettingsFileIsReportedWithoutItsSecrets()
    {
        var file = Path.Combine(_folders.Data, "settings.json");
        Assert.Null(Settings.Load(_folders)["key"]);
        File.WriteAllText(file, """{ "key": "s3cret" }""");
        Assert.Equal("s3cret", Settings.Load(_folders)["key"]);
        File.WriteAllText(file, """{ "key": "s3cret" "more": 1 }""");
        Assert.DoesNotContain("s3cret", Assert.Throws<HostException>(() => Settings.Load(_folders)).ToString());
    }

    [Fact]
    public void SettingsMayBeginWithAByteOrderMark()
    {
        var file = Path.Combine(_folders.Data, "settings.json");
        foreach (var encoding in new[] { Encoding.UTF8, Encoding.Unicode })
        {
            File.WriteAllText(file, """{ "key": "ü" }""", encoding);
            Assert.Equal("ü", Settings.Load(_folders)["key"]);
        }
        File.WriteAllText(file, """{ "key": "ü" }""", Encoding.Latin1);
        Assert.Throws<HostException>(() => Settings.Load(_folders));
    }

    [Fact]
    public void ACrashLeavesWhatIsNeededToUnderstandIt()
    {
        var crashes = new CrashLog(_folders.Data);
        crashes.Set("ui", "shop");
        crashes.Set("chapter", "2");
        crashes.Set("chapter", null);
        Log.Info("The shop opens");
        var text = File.ReadAllText(crashes.Write(new InvalidOperationException("No such product")));
        Assert.All(["No such product", "ui: shop", "The shop opens"], part => Assert.Contains(part, text));
        Assert.DoesNotContain("chapter", text);
    }

    [Fact]
    public void AMessageCantSteerTheTerminal()
    {
        using var log = new LogLines();
        Log.Info("\u001b[2J one\n\ttwo \u009b2J");
        Assert.Contains("?[2J one\n\ttwo ?2J", log);
    }

    public void Dispose() => Directory.Delete(Path.GetDirectoryName(_folders.Data)!, recursive: true);
}
