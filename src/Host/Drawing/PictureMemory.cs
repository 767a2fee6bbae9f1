using System.Runtime.InteropServices;

namespace Storvane.Host;

/// <summary>
/// Returns the memory of freed pictures to the system. On Linux the C library keeps freed memory for later, and as pictures come in all
/// sizes, it keeps more the longer a program runs. So does the runtime with the large buffers that files were read into.
/// </summary>
internal static partial class PictureMemory
{
    /// <summary>Bytes that have to be freed before it is worth asking for them to be returned.</summary>
    private const long WorthTheWork = 24 << 20;

    /// <summary>Bytes from which memory gets pages of its own. That takes time: 0.2 ms for each picture of a film.</summary>
    private const int Large = 1 << 20;

    /// <summary>The C library's option for that limit.</summary>
    private const int OwnPagesFrom = -3;

    private static long _freed;

    /// <summary>Gives large pictures pages of their own, which go back to the system as soon as they are freed.</summary>
    public static void KeepLargeApart() => CallLibrary(() => SetOption(OwnPagesFrom, Large));

    /// <summary>Call when a picture of so many bytes has been freed.</summary>
    public static void NoteFreed(long bytes)
    {
        if (Interlocked.Add(ref _freed, bytes) < WorthTheWork)
            return;
        Interlocked.Exchange(ref _freed, 0);
        Task.Run(() =>
        {
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
            CallLibrary(() => Trim(0));
        });
    }

    private static void CallLibrary(Func<int> function)
    {
        try
        {
            if (OperatingSystem.IsLinux())
                function();
        }
        catch (EntryPointNotFoundException)
        {
            // C libraries without these functions return freed memory by themselves.
        }
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int Trim(nint keep);
}
