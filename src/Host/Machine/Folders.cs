namespace Storvane.Host;

/// <summary>Where the program keeps its files: one place for what matters, one for what can be fetched again, one for the moment.</summary>
public sealed class Folders
{
    /// <summary>The error codes of Linux, macOS and Windows for a file that another process has locked.</summary>
    private static readonly int[] InUse = [11, 35, unchecked((int)0x80070020)];

    /// <param name="root">Holds everything, instead of the user's own folders.</param>
    public Folders(string? root = null)
    {
        const string name = "Storvane";
        Data = Make(root is null ? Path.Combine(Place(Environment.SpecialFolder.LocalApplicationData), name) : Path.Combine(root, "data"));
        Cache = Make(root is null ? Path.Combine(CachePlace(), name) : Path.Combine(root, "cache"));
        Temporary = Make(Path.Combine(Cache, "temporary"));
        ClearTemporary();
    }

    public string Data { get; }
    public string Cache { get; }

    /// <summary>
    /// Lies in the user's own cache, so that no other user can put a file there first. Each start deletes files older than a day.
    /// </summary>
    public string Temporary { get; }

    /// <summary>Room left for downloads in MB; negative when it is unknown.</summary>
    public long FreeMegabytes => Free(Cache);

    /// <summary>False when the disk is too full to save even the reader's place.</summary>
    public bool HasRoom => Free(Data) != 0 && Free(Cache) != 0;

    /// <summary>Locks the data folder for this process until the result is disposed.</summary>
    /// <exception cref="HostException">Another process has locked it, or nothing can be written there.</exception>
    public IDisposable Claim()
    {
        try
        {
            var path = Path.Combine(Data, "open");
            return new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None, 1, FileOptions.DeleteOnClose);
        }
        catch (IOException error) when (InUse.Contains(error.HResult))
        {
            throw new HostException("Storvane is open already.", error);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            throw NoPlace(error);
        }
    }

    /// <summary>Deletes only old files: newer ones may be in use by another running copy of the program.</summary>
    private void ClearTemporary()
    {
        var old = DateTime.UtcNow.AddDays(-1);
        try
        {
            foreach (var file in new DirectoryInfo(Temporary).EnumerateFiles().Where(file => file.LastWriteTimeUtc < old))
                file.Delete();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn("Old temporary files can't be cleared", error);
        }
    }

    private static long Free(string folder)
    {
        try
        {
            return new DriveInfo(folder).AvailableFreeSpace >> 20;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException)
        {
            Log.Warn("The free disk space is unknown", error);
            return -1;
        }
    }

    private static string CachePlace() =>
        Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is { Length: > 0 } set ? set
        : OperatingSystem.IsLinux() ? Path.Combine(Place(Environment.SpecialFolder.UserProfile), ".cache")
        : OperatingSystem.IsMacOS() ? Path.Combine(Place(Environment.SpecialFolder.UserProfile), "Library", "Caches")
        : Place(Environment.SpecialFolder.LocalApplicationData);

    private static string Place(Environment.SpecialFolder folder)
    {
        var path = Environment.GetFolderPath(folder, Environment.SpecialFolderOption.DoNotVerify);
        return path.Length > 0 ? path : AppContext.BaseDirectory;
    }

    private static string Make(string path)
    {
        try
        {
            if (OperatingSystem.IsWindows())
                Directory.CreateDirectory(path);
            else
                Directory.CreateDirectory(path, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
            return path;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            throw NoPlace(error);
        }
    }

    private static HostException NoPlace(Exception cause) => new($"There is no place for the program's files: {cause.Message}", cause);
}
