using System.Diagnostics;
using System.Runtime.InteropServices;
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>The whole application in its window. It ends when the window is closed and everything has been saved.</summary>
public sealed class AppWindow : IDisposable
{
    /// <summary>A service that doesn't answer mustn't keep a program alive that the reader has closed.</summary>
    private static readonly TimeSpan LongestFarewell = TimeSpan.FromSeconds(5);

    private readonly Preferences _preferences;
    private readonly SoundMix _mix = new();
    private readonly SoundDevice _speakers;
    private readonly AppController _controller;

    public AppWindow(Folders folders, Settings settings, CrashLog crashes, OutsideServices outside)
    {
        _preferences = new Preferences(Path.Combine(folders.Data, "preferences.json"));
        Window = new Window(Loop, "Storvane", _preferences.GetInt("windowWidth", 540), _preferences.GetInt("windowHeight", 960));
        ShowNight();
        _speakers = new SoundDevice(_mix);
        Loop.Paused += _speakers.SetPaused;
        Player = new StoryPlayer(Loop, _mix);
        Loop.OnUpdate(UpdateOrder.Controls, _ => Window.KeepsScreenOn = Player.PlaysByItself);
        Loop.Paused += _ => Window.KeepsScreenOn = false;
        using var here = Loop.MainThread.Enter();
        var host = new AppHost(Loop, Player, _mix, folders, _preferences, settings, crashes, Window.Close);
        _controller = new AppController(host, outside);
    }

    public FrameLoop Loop { get; } = new();
    public Window Window { get; }
    public StoryPlayer Player { get; }

    /// <summary>Runs until the window is closed. Signals that end the program, as from a terminal or at logout, close it, too.</summary>
    public void Run()
    {
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, Close);
        using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Close);
        Window.Run(Draw);

        void Close(PosixSignalContext signal)
        {
            signal.Cancel = true;
            Window.Close();
        }
    }

    /// <summary>Runs a single frame, for tests and tools that step the time themselves.</summary>
    public void RunFrame(double seconds) => Window.RunFrame(seconds, Draw);

    public void Dispose()
    {
        KeepSize();
        Window.Hide();
        SayGoodbye();
        Player.Dispose();
        _speakers.Dispose();
        Window.Dispose();
    }

    private void Draw(SkiaSharp.SKCanvas canvas) => Player.Draw(canvas, Window.Width, Window.Height);

    /// <summary>Shows a picture while the rest of the program is still being created.</summary>
    private void ShowNight()
    {
        var sky = new Screen();
        sky.Add(new NightPicture());
        Window.RunFrame(0, canvas => sky.Draw(canvas, Window.Width, Window.Height));
    }

    private void KeepSize()
    {
        var (width, height) = Window.DesktopSize;
        _preferences.Set("windowWidth", width);
        _preferences.Set("windowHeight", height);
    }

    private void SayGoodbye()
    {
        using var here = Loop.MainThread.Enter();
        var since = Stopwatch.StartNew();
        for (var end = _controller.End(); !end.IsCompleted && since.Elapsed < LongestFarewell; Thread.Sleep(5))
            Loop.MainThread.Continue();
    }
}
