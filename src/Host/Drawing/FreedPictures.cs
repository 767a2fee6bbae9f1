using System.Runtime.InteropServices;

namespace Storvane.Host;

/// <summary>
/// Gives the system back what pictures took. On Linux the C library keeps freed memory for later, and as pictures come in all sizes, it
/// keeps more the longer a program runs.
/// </summary>
internal static partial class FreedPictures
{
    private const long WorthTheWork = 48 << 20;

    private static long _bytes;

    /// <summary>Notes that so many bytes have been freed.</summary>
    public static void Add(long bytes)
    {
        if (!OperatingSystem.IsLinux() || Interlocked.Add(ref _bytes, bytes) < WorthTheWork)
            return;
        Interlocked.Exchange(ref _bytes, 0);
        Task.Run(ReturnToSystem);
    }

    private static void ReturnToSystem()
    {
        try
        {
            Trim(0);
        }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries give everything back by themselves.
        }
    }

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int Trim(nint keep);
}
