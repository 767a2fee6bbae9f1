using System.Collections.Concurrent;
using System.Text;

namespace Storvane.Host;

/// <summary>Writes a file when the program dies of an error: the error, what the program was doing, the last log lines.</summary>
public sealed class CrashLog
{
    private const int KeptLines = 200;
    private readonly string _folder;
    private readonly ConcurrentDictionary<string, string> _values = new();
    private readonly ConcurrentQueue<string> _lines = new();

    public CrashLog(string folder)
    {
        _folder = folder;
        Log.Written += Keep;
        AppDomain.CurrentDomain.UnhandledException += (_, e) => WriteLast(e.ExceptionObject);
    }

    /// <summary>Sets a value that the crash file will list; null removes it. Never a secret.</summary>
    public void Set(string key, string? value)
    {
        if (value is null)
            _values.TryRemove(key, out _);
        else
            _values[key] = value;
    }

    /// <summary>Writes the file and returns its path.</summary>
    public string Write(object error)
    {
        var text = new StringBuilder().AppendLine($"{DateTime.UtcNow:u} Storvane {Device.ApplicationVersion}").AppendLine(error.ToString());
        foreach (var (key, value) in _values.OrderBy(pair => pair.Key, StringComparer.Ordinal))
            text.AppendLine($"{key}: {value}");
        foreach (var line in _lines)
            text.AppendLine(line);
        var path = Path.Combine(_folder, $"crash-{DateTime.UtcNow:yyyyMMdd-HHmmss}.log");
        SafeFile.Write(path, Encoding.UTF8.GetBytes(text.ToString()), ownerOnly: true);
        return path;
    }

    private void WriteLast(object error)
    {
        try
        {
            Log.Error($"The program ends because of an error, described in {Write(error)}");
        }
        catch (Exception second) when (second is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The program ends because of an error, and the crash file can't be written: {second.Message}");
        }
    }

    private void Keep(LogLevel level, string message)
    {
        _lines.Enqueue($"{level} {message}");
        while (_lines.Count > KeptLines)
            _lines.TryDequeue(out _);
    }
}
