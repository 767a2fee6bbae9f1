namespace Storvane.App;

/// <summary>A place in the story and what the story remembers there. Travels to the service as JSON with these names.</summary>
public sealed class SaveData
{
    public string? nickName;
    public string? episodeId;
    public string? chapterId;

    /// <summary>Null at the beginning of the chapter.</summary>
    public string? commandId;

    public Dictionary<string, string>? variables;

    /// <summary>The variables as they were when the chapter began, to begin it again.</summary>
    public Dictionary<string, string>? variablesInit;

    /// <summary>A copy that shares nothing with this one.</summary>
    public SaveData Copy() => new()
    {
        nickName = nickName,
        episodeId = episodeId,
        chapterId = chapterId,
        commandId = commandId,
        variables = Copy(variables),
        variablesInit = Copy(variablesInit),
    };

    /// <summary>The beginning of a chapter for the same reader, with these variables; the chapter can begin again with them.</summary>
    internal SaveData BeginChapter(string? episode, string? chapter, Dictionary<string, string>? with) => new()
    {
        nickName = nickName,
        episodeId = episode,
        chapterId = chapter,
        variables = Copy(with),
        variablesInit = Copy(with),
    };

    private static Dictionary<string, string>? Copy(Dictionary<string, string>? map) => map is null ? null : new(map);
}
