namespace Storvane.Samples.Story;

/// <summary>What the author of a script has to mend: a line for each mistake, with its place.</summary>
internal sealed class ScriptException(IEnumerable<string> mistakes) : Exception(string.Join('\n', mistakes));
