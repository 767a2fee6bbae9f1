using System.Diagnostics;
using Storvane.Tests;

namespace Storvane.Bench;

/// <summary>
/// Has the program read damaged files of every kind, and names those that take longer than a second or more than 100 MB, or that throw.
/// A file is made from its number alone: <c>-- damage 1 4711</c> reads file 4711 again.
/// </summary>
internal static class DamageBench
{
    private const long MostMemory = 100 << 20;

    private static readonly TimeSpan MostTime = TimeSpan.FromSeconds(1), Patience = TimeSpan.FromSeconds(20);

    /// <summary>Takes the number of files and the number of the first one; true when there were no complaints.</summary>
    public static bool Run(string[] args)
    {
        var count = args.Length > 0 ? int.Parse(args[0]) : 100_000;
        var first = args.Length > 1 ? int.Parse(args[1]) : 0;
        FileKind[] kinds = [.. PlayerFiles.All, .. ServiceFiles.All];

        // Readers log every damaged file. Instead, the error output shows which file is being read, in case it crashes the process.
        var progress = Console.Error;
        Console.SetError(TextWriter.Null);
        if (Array.Find(kinds, kind => !kind.Read(kind.Whole)) is { } unread)
            throw new InvalidOperationException($"{unread.Name}: even the undamaged file can't be read.");

        var complaints = 0;
        var (slowest, largest) = ((Time: TimeSpan.Zero, Number: 0), (Memory: 0L, Number: 0));
        for (var number = first; number < first + count; number++)
        {
            var kind = kinds[number % kinds.Length];
            progress.Write($"\r{number} {kind.Name,-40}");
            var file = Damage.Copy(kind.Whole, new Random(number));
            var (time, memory, error) = Read(kind, file);
            // Measured again, because another program may have slowed the machine down.
            if (time > MostTime && time < Patience)
                time = Read(kind, file).Time;

            if (time > slowest.Time)
                slowest = (time, number);
            if (memory > largest.Memory)
                largest = (memory, number);
            if (time <= MostTime && memory <= MostMemory && error is null)
                continue;
            complaints++;
            Console.WriteLine($"\r{number}, {kind.Name}, {file.Length:N0} bytes: "
                + $"{time.TotalMilliseconds:N0} ms, {memory >> 20} MB {error}");
            if (time >= Patience)
                return false;
        }
        Console.WriteLine($"\r{count:N0} damaged files of {kinds.Length} kinds: {complaints} complaints, at most "
            + $"{slowest.Time.TotalMilliseconds:N0} ms (file {slowest.Number}) and {largest.Memory >> 20} MB (file {largest.Number})");
        return complaints == 0;
    }

    private static (TimeSpan Time, long Memory, Exception? Error) Read(FileKind kind, byte[] file)
    {
        Exception? error = null;
        var allocated = GC.GetTotalAllocatedBytes();
        var resident = ForgetPeak();
        var start = Stopwatch.GetTimestamp();
        var reading = Task.Run(() =>
        {
            try
            {
                kind.Read(file);
            }
            catch (Exception thrown)
            {
                error = thrown;
            }
        });
        reading.Wait(Patience);
        var time = Stopwatch.GetElapsedTime(start);
        return (time, Math.Max(GC.GetTotalAllocatedBytes() - allocated, Peak() - resident), error);
    }

    /// <summary>
    /// Resets the process's memory peak and returns the memory in use. Pictures and sounds lie mostly outside the managed heap.
    /// </summary>
    private static long ForgetPeak()
    {
        // Other systems can't reset the peak: there, only files that exceed all earlier ones are noticed.
        if (OperatingSystem.IsLinux())
            File.WriteAllText("/proc/self/clear_refs", "5");
        return Environment.WorkingSet;
    }

    private static long Peak()
    {
        using var process = Process.GetCurrentProcess();
        return process.PeakWorkingSet64;
    }
}
