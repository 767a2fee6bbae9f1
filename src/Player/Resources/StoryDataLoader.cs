using Storvane.Host;

namespace Storvane.Player;

/// <summary>Loads a chapter's script and its scene. A broken file gives null and a line in the log; nothing is thrown.</summary>
public static class StoryDataLoader
{
    /// <summary>Far more than a page shows. Searching longer texts for tags and conditions would hold up the frames.</summary>
    private const int LongestText = 20_000;

    public static void LoadChapter(string? path, Action<Chapter?> onResult) => Load(path, FallbackCommand, onResult);

    public static Chapter? LoadChapter(byte[]? data) => Decode<Chapter>("a chapter", data, FallbackCommand);

    public static void LoadScene2DData(string? path, Action<Scene2DData?> onResult) => Load(path, null, onResult);

    public static Scene2DData? LoadScene2DData(byte[]? data) => Decode<Scene2DData>("a scene", data, null);

    /// <summary>A single new kind of command must not cost the reader the whole chapter.</summary>
    private static Type? FallbackCommand(string name)
    {
        Log.Warn($"This version doesn't know the record {name}");
        return name.StartsWith("Storvane.Player.Commands.", StringComparison.Ordinal) ? typeof(UnknownCommand) : null;
    }

    private static void Load<T>(string? path, Func<string, Type?>? fallback, Action<T?> onResult) where T : class =>
        ResourceProvider.LoadData(path, (data, size, dispose) =>
        {
            var result = data is null ? null : Decode<T>(path!, data.AsMemory(0, size), fallback);
            dispose?.Invoke();
            onResult(result);
        });

    private static T? Decode<T>(string name, ReadOnlyMemory<byte> data, Func<string, Type?>? fallback)
    {
        string? problem = null;
        var result = BinarySerializer.Deserialize<T>(data, message => problem ??= message, fallback, LongestText);
        if (problem is not null)
            Log.Warn($"Not all of {name} can be read: {problem}");
        return result;
    }
}
