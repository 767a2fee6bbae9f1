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

    /// <summary>Takes how many files and the number of the first; true when there was nothing to complain of.</summary>
    public static bool Run(string[] args)
    {
        var count = args.Length > 0 ? int.Parse(args[0]) : 100_000;
        var first = args.Length > 1 ? int.Parse(args[1]) : 0;
        FileKind[] kinds = [.. PlayerFiles.All, .. ServiceFiles.All];

        // The readers log each damage. Here the place is used to say which file is being read, should it end the process.
        var progress = Console.Error;
        Console.SetError(TextWriter.Null);
        if (Array.Find(kinds, kind => !kind.Read(kind.Whole)) is { } unread)
            throw new InvalidOperationException($"{unread.Name}: the file without faults can't be read.");

        var complaints = 0;
        var (slowest, largest) = ((Time: TimeSpan.Zero, Number: 0), (Memory: 0L, Number: 0));
        for (var number = first; number < first + count; number++)
        {
            var kind = kinds[number % kinds.Length];
            progress.Write($"\r{number} {kind.Name,-40}");
            var file = Damage.Copy(kind.Whole, new Random(number));
            var (time, memory, error) = Read(kind, file);
            // Another program may have held up the machine.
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

    /// <summary>The memory in use now, of which pictures and sounds take most outside the collected part.</summary>
    private static long ForgetPeak()
    {
        // Elsewhere the peak can't be forgotten, and only the first of several such files shows.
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
