using Storvane.App;
using Storvane.Host;

namespace Storvane.Bench;

/// <summary>A frame of the jackpot in a window, which has 33 ms: at rest, with all reels running, and while it rains coins.</summary>
internal static class JackpotBench
{
    private const double Step = 1 / 30.0;

    public static void Run()
    {
        var loop = new FrameLoop();
        using var window = new Window(loop, "Jackpot", 540, 960);
        var folder = Directory.CreateTempSubdirectory().FullName;
        var preferences = new Preferences(Path.Combine(folder, "preferences"));
        preferences.Set("jackpot.mute", 1);
        var screen = new Screen();
        var jackpot = new Jackpot(new SoundMix(), preferences);
        screen.Add(jackpot);
        loop.OnUpdate(UpdateOrder.Controls, seconds => screen.Update(loop.Input, (float)seconds));
        jackpot.StartGame(
            () => Task.FromResult(new MinigameStartResult(250, "heart", 0, null, true, 0)), () => Task.CompletedTask, () => { });
        jackpot.SetAvailable(true);

        Frames(1);
        Measure.Milliseconds("at rest", Frame);
        Tap();
        Measure.Milliseconds("three reels run", Frame);
        Tap();
        Tap();
        Tap();
        // A win is shown for 15 seconds. Coins fall from the fifth on, and most of them are there at the end.
        Frames(1.7 + 13);
        Measure.Milliseconds("coins fly", Frame, 200);
        Directory.Delete(folder, true);

        void Frame() => window.RunFrame(Step, canvas => screen.Draw(canvas, window.Width, window.Height));

        void Frames(double seconds)
        {
            for (; seconds > 0; seconds -= Step)
                Frame();
        }

        void Tap()
        {
            loop.Input.Pointer = new(window.Width / 2f, 10);
            loop.Input.WentDown = true;
            Frame();
        }
    }
}
