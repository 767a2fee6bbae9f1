using System.Globalization;
using Storvane.Service;

namespace Storvane.Samples.Story;

/// <summary>Writes the analytics and errors that players report into a file, one per line.</summary>
internal sealed class Reports(string? file)
{
    private const int EnoughBytes = 1 << 20;

    private static readonly Dictionary<string, string> Kinds = new()
    {
        [ApiCodes.Analytics] = "reading",
        [ApiCodes.ChapterEvent] = "chapter",
        [ApiCodes.ErrorReport] = "error",
        [ApiCodes.LogReport] = "log",
    };

    private readonly Lock _lock = new();

    public void Add(IEnumerable<Call?> calls, DateTimeOffset time)
    {
        var lines = calls.OfType<Call>()
            .Where(call => Kinds.ContainsKey(call.Code))
            .Select(call => string.Create(
                CultureInfo.InvariantCulture, $"{time:s} {Kinds[call.Code],-7} {JsonText.Render(Codec.Encode(call))}"))
            .ToList();
        if (file is null || lines.Count == 0)
            return;
        lock (_lock)
        {
            if (new FileInfo(file) is { Exists: true, Length: > EnoughBytes })
                File.Move(file, file + ".old", overwrite: true);
            File.AppendAllLines(file, lines);
        }
    }
}
