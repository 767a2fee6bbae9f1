namespace Storvane.Samples.Story;

/// <summary>Files of the story that belong together, and the code that writes them into its folder.</summary>
internal sealed record Asset(Action<string> Write, params IReadOnlyList<string> Files);
