/*
 * Collects lines by subscribing to the static Log.Written event from construction to disposal, so
 * a collector that isn't disposed goes on receiving the lines of later tests.
 */
using System.Collections;
using Storvane.Host;

namespace Storvane.Tests;

/// <summary>The lines that are logged from now until this is disposed.</summary>
internal sealed class LogLines : IEnumerable<string>, IDisposable
{
    private readonly LogLevel _lowest;
    private readonly List<string> _lines = [];

    public LogLines(LogLevel lowest = LogLevel.Info)
    {
        _lowest = lowest;
        Log.Written += Keep;
    }

    public void Dispose() => Log.Written -= Keep;

    public IEnumerator<string> GetEnumerator()
    {
        // Hands out a copy, because Keep may add a line from another thread while a test still
        // reads.
        lock (_lines)
            return _lines.ToList().GetEnumerator();
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private void Keep(LogLevel level, string line)
    {
        lock (_lines)
        {
            if (level >= _lowest)
                _lines.Add(line);
        }
    }
}
