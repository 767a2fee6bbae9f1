using System.Diagnostics;

namespace Storvane.Bench;

/// <summary>Times a piece of work after warming up, and says what it allocates.</summary>
internal static class Measure
{
    /// <summary>Prints the median and the slowest of the runs, in milliseconds, and the bytes allocated by one.</summary>
    public static double Milliseconds(string what, Action work, int runs = 100)
    {
        for (var i = 0; i < Math.Min(runs, 20); i++)
            work();

        var times = new double[runs];
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < runs; i++)
        {
            var start = Stopwatch.GetTimestamp();
            work();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        allocated = (GC.GetAllocatedBytesForCurrentThread() - allocated) / runs;
        Array.Sort(times);
        Console.WriteLine($"{what,-60} {times[runs / 2],8:0.000} ms  slowest {times[^1],8:0.000} ms  {allocated,9:N0} bytes");
        return times[runs / 2];
    }
}
