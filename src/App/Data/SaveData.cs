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
}
