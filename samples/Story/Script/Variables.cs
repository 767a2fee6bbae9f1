using Storvane.Host;

namespace Storvane.Samples.Story;

/// <summary>The variables of all chapters. One that is asked for but never set is misspelt, or a text without quotes.</summary>
/// <param name="known">Those that the application sets.</param>
internal sealed class Variables(params IEnumerable<string> known)
{
    private readonly HashSet<string> _set = [.. known];
    private readonly List<(string Place, string Name)> _askedFor = [];

    public void Add(string file, IEnumerable<string> set, IEnumerable<(int Line, string Name)> askedFor)
    {
        _set.UnionWith(set);
        _askedFor.AddRange(askedFor.Distinct().Select(asked => ($"{file}, line {asked.Line}", asked.Name)));
    }

    public void TellUnset()
    {
        foreach (var (place, name) in _askedFor.Where(asked => !_set.Contains(asked.Name)))
            Log.Warn($"{place}: “{name}” is a variable that no chapter sets; if it’s a text, it needs quotes");
    }
}
