using System.Runtime.InteropServices;

namespace Storvane.Host;

/// <summary>
/// Gives the system back what pictures took. On Linux the C library keeps freed memory for later, and as pictures come in all sizes, it
/// keeps more the longer a program runs.
/// </summary>
internal static partial class PictureMemory
{
    private const long WorthTheWork = 48 << 20;

    /// <summary>Bytes. What every frame needs is smaller, as new pages take time.</summary>
    private const int Large = 4 << 20;

    private const int LargeHavePagesOfTheirOwn = -3;

    private static long _freed;

    /// <summary>From now on large pictures lie apart from all the rest, and leave the memory as soon as they are freed.</summary>
    public static void KeepLargeApart() => AskLibrary(() => SetOption(LargeHavePagesOfTheirOwn, Large));

    /// <summary>Notes that so many bytes have been freed.</summary>
    public static void NoteFreed(long bytes)
    {
        if (Interlocked.Add(ref _freed, bytes) < WorthTheWork)
            return;
        Interlocked.Exchange(ref _freed, 0);
        Task.Run(() => AskLibrary(() => Trim(0)));
    }

    private static void AskLibrary(Func<int> question)
    {
        try
        {
            if (OperatingSystem.IsLinux())
                question();
        }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries give everything back by themselves.
        }
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int Trim(nint keep);
}
