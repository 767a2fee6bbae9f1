namespace Storvane.Host;

/// <summary>Where the program keeps its files: one place for what matters, one for what can be fetched again, one for the moment.</summary>
public sealed class Folders
{
    /// <summary>What Linux, macOS and Windows say of a file that another program keeps for itself.</summary>
    private static readonly int[] InUse = [11, 35, unchecked((int)0x80070020)];

    /// <param name="root">Everything goes below this folder instead of the user's own places.</param>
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
    /// The user's own, so that no other user can put a file there first. Files that are a day old go when the program starts.
    /// </summary>
    public string Temporary { get; }

    /// <summary>Room left for downloads in MB; negative when it can't be told.</summary>
    public long FreeMegabytes => Free(Cache);

    /// <summary>False when the disk is too full to keep anything more, were it only a place in a story.</summary>
    public bool HasRoom => Free(Data) != 0 && Free(Cache) != 0;

    /// <summary>Keeps the data for this program alone until the answer is disposed of.</summary>
    /// <exception cref="HostException">Another one has it, or nothing can be written there.</exception>
    public IDisposable Claim()
    {
        try
        {
            return new FileStream(Path.Combine(Data, "open"), FileMode.Create, FileAccess.Write, FileShare.None, 1, FileOptions.DeleteOnClose);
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

    /// <summary>Newer files may belong to another window of the program.</summary>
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
            Log.Warn("The free space can't be told", error);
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
