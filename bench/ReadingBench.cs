using System.Diagnostics;
using System.Numerics;
using Storvane.Host;
using Storvane.Player;
using Storvane.Player.Commands;
using Storvane.Samples.Story;

namespace Storvane.Bench;

/// <summary>
/// Reads the sample story in its window as fast as frames can be made, and says how long they took and what the slowest of them did.
/// Its pictures are kept in the folder of temporary files, so the second run tells how soon a reader gets into the story.
/// </summary>
internal static class ReadingBench
{
    private const int FramesPerSecond = 30, SlowestShown = 8;
    private const double FrameTime = 1000.0 / FramesPerSecond;

    /// <summary>For a line and whatever moves while it shows.</summary>
    private const int FramesPerLine = 2 * FramesPerSecond;

    public static void Run()
    {
        var folders = new Folders(Path.Combine(Path.GetTempPath(), "storvane-reading"));
        using var story = new StoryWindow(folders, language: 0, chapter: 0);
        while (!story.Player.Engine.IsPlaying)
        {
            story.RunFrame(1.0 / FramesPerSecond);
            Thread.Sleep(5);
        }
        using var process = Process.GetCurrentProcess();
        Console.WriteLine($"In the story {(DateTime.Now - process.StartTime).TotalSeconds:0.0} s after the start, "
            + $"with {process.TotalProcessorTime.TotalSeconds:0.0} s of processor time");

        var chapters = new StoryFolder(Path.Combine(folders.Cache, "story"), "").Drama(language: 0).episodes![0].chapters!;
        foreach (var chapter in chapters)
            StoryDataLoader.LoadChapter(chapter.path, script => Read(story, chapter.id!, script!));
    }

    /// <summary>Goes to every step in turn and taps through its lines; questions stay without an answer.</summary>
    private static void Read(StoryWindow story, string name, Chapter chapter)
    {
        var frames = new List<(double Milliseconds, string Moment)>();
        var before = Environment.CpuUsage.TotalTime;
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        story.Player.Engine.SetChapter(chapter);
        story.Player.Engine.Load(null);
        foreach (var step in chapter.states)
        {
            story.Player.Ui.CloseModals();
            story.Player.Ui.SubmitHandler = null;
            story.Player.Engine.Jump(step.id);
            var length = FramesPerLine * (1 + step.commands.OfType<Text>().Count());
            for (var i = 1; i <= length; i++)
            {
                story.Loop.Input.Pointer = new Vector2(story.Window.Width / 2f, story.Window.Height - 20);
                story.Loop.Input.WentDown = i % FramesPerLine == 0;
                var start = Stopwatch.GetTimestamp();
                story.RunFrame(1.0 / FramesPerSecond);
                frames.Add((Stopwatch.GetElapsedTime(start).TotalMilliseconds, $"{step.id}, frame {i}"));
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
    }
}
