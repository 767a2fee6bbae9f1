using Storvane.App;
using Storvane.Host;
using Storvane.Samples.Story;

// Opens the application. It talks to the service that the settings name; without one it brings its own, with a small story.
try
{
    var folders = new Folders();
    using var alone = folders.Claim();
    var settings = Settings.Load(folders);
    using var surroundings = string.IsNullOrEmpty(settings[nameof(DeploymentSettings.ApiAddress)]) ? new Surroundings(folders) : null;
    using var window = new AppWindow(
        folders, surroundings?.Settings ?? settings, new CrashLog(folders.Data), surroundings?.Outside ?? new OutsideServices());
    surroundings?.ShowOn(window.Player.Controls);
    using (window.Loop.MainThread.Enter())
        surroundings?.TellMistakes(window.Window.Close);
    window.Run();
    return surroundings?.Mistakes is null ? 0 : 1;
}
catch (HostException missing)
{
    Desktop.TellLastWords(missing.Message);
    return 1;
}
