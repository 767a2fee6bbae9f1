using System.Diagnostics;
using System.Numerics;
using Storvane.Host;
using Storvane.Player;
using Storvane.Player.Commands;
using Storvane.Samples.Story;

namespace Storvane.Bench;

/// <summary>
/// Reads the sample story in its window as fast as frames can be made, and says how long they took and what the slowest of them did.
/// Its pictures are kept in the folder of temporary files.
/// </summary>
internal static class ReadingBench
{
    private const int FramesPerSecond = 30, SlowestShown = 8;
    private const double FrameTime = 1000.0 / FramesPerSecond;

    /// <summary>For a line and whatever moves while it shows.</summary>
    private const int FramesPerLine = 2 * FramesPerSecond;

    /// <summary>In frames.</summary>
    private const int LongestLoad = 60 * FramesPerSecond;

    /// <summary>Reads all chapters in the window as it opens at first, and one in a maximised window, to compare.</summary>
    public static void Run()
    {
        Run(540, 960);
        Run(1920, 1040, chapters: 1);
    }

    public static void Run(int width, int height, int chapters = int.MaxValue)
    {
        using var files = SampleStory.Open();

        var loop = new FrameLoop();
        var mix = new SoundMix();
        using var window = new Window(loop, "Storvane", width, height);
        Console.WriteLine($"{window.Width}×{window.Height}");
        using var player = new StoryPlayer(loop, mix);
        using var here = loop.MainThread.Enter();
        // Effects are prepared during these frames, as behind the loading screen.
        for (var i = 0; i < FramesPerSecond; i++)
            window.RunFrame(1.0 / FramesPerSecond, canvas => player.Draw(canvas, window.Width, window.Height));
        foreach (var chapter in files.Drama(language: 0).episodes!.SelectMany(season => season.chapters!).Take(chapters))
        {
            var script = SampleStory.Load(files, chapter, player, () => window.RunFrame(1.0 / FramesPerSecond, _ => { }));
            Read(window, loop, player, mix, chapter.id!, script);
        }
    }

    /// <summary>Goes to every step in turn and taps through its lines; questions stay without an answer.</summary>
    private static void Read(Window window, FrameLoop loop, StoryPlayer player, SoundMix mix, string name, Chapter chapter)
    {
        var frames = new List<(double Milliseconds, string Moment)>();
        // Nobody hears them, but sounds that aren't asked for would pile up.
        var sound = new float[2 * SoundMix.Rate / FramesPerSecond];
        var before = Environment.CpuUsage.TotalTime;
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        player.Engine.SetChapter(chapter);
        player.Engine.Load(null);
        foreach (var step in chapter.states)
        {
            player.Ui.CloseModals();
            player.Ui.SubmitHandler = null;
            player.Engine.Jump(step.id);
            for (var i = 1; !player.Engine.IsPlaying && i <= LongestLoad; i++)
            {
                RunFrame($"{step.id}, loading {i}");
                Thread.Sleep(5);
            }
            var length = FramesPerLine * (1 + step.commands.OfType<Text>().Count());
            for (var i = 1; i <= length; i++)
            {
                loop.Input.Pointer = new Vector2(window.Width / 2f, window.Height - 20);
                loop.Input.WentDown = i % FramesPerLine == 0;
                RunFrame($"{step.id}, frame {i}");
            }
        }
        allocated = (GC.GetAllocatedBytesForCurrentThread() - allocated) / frames.Count;
        var processor = (Environment.CpuUsage.TotalTime - before).TotalMilliseconds / frames.Count;

        frames.Sort((a, b) => b.Milliseconds.CompareTo(a.Milliseconds));
        Console.WriteLine($"{name}: {frames.Count} frames, median {frames[frames.Count / 2].Milliseconds:0.0} ms, "
            + $"99 % within {frames[frames.Count / 100].Milliseconds:0.0} ms, "
            + $"{frames.Count(frame => frame.Milliseconds > FrameTime)} too long; "
            + $"a frame takes {processor:0.0} ms of all processors and {allocated:N0} bytes; {Environment.WorkingSet >> 20} MB in use");
        foreach (var (milliseconds, moment) in frames.Take(SlowestShown))
            Console.WriteLine($"{milliseconds,8:0.0} ms  {moment}");

        void RunFrame(string moment)
        {
            var start = Stopwatch.GetTimestamp();
            window.RunFrame(1.0 / FramesPerSecond, canvas => player.Draw(canvas, window.Width, window.Height));
            frames.Add((Stopwatch.GetElapsedTime(start).TotalMilliseconds, moment));
            mix.Read(sound);
        }
    }
}
