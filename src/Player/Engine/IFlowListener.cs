namespace Storvane.Player;

/// <summary>
/// Is told by <see cref="Content"/> where the story goes. <see cref="OnInput"/>, <see cref="OnChoice"/> and <see cref="OnChapterEnd"/>
/// report positions at which the story can be resumed.
/// <para>
/// Saving: keep the position and a copy of <see cref="Engine.Variables"/>, made inside the call, even if the position hasn't changed. Both
/// can be written to a file later, and so can the <see cref="Backlog"/>. Nothing else needs to be saved when the reader leaves.
/// </para>
/// <para>
/// Resuming: call <see cref="Engine.SetChapter"/>, copy the saved variables into <see cref="Engine.Variables"/>, load a new
/// <see cref="Backlog"/> from its file, then call <see cref="Engine.Load"/> with the position. The page begins again. To restart a chapter,
/// use the variables from before it, an empty backlog and no position.
/// </para>
/// </summary>
public interface IFlowListener
{
    /// <summary>The story goes on to this command or step, as soon as this call returns.</summary>
    void OnInput(string nextCommandId);

    /// <summary>
    /// The reader took an option, which leads to <paramref name="nextCommandId"/>. False refuses it: the options stay, and nothing may be
    /// saved.
    /// </summary>
    bool OnChoice(string? commandId, string nextCommandId, string? purchaseId);

    /// <summary>The chapter is over. Resumed here, its last page shows and it ends again.</summary>
    void OnChapterEnd(string? commandId);

    void OnJumpToChapter(string? commandId, string? nextChapterId);

    void OnEpisodeEnd(string? commandId);

    /// <summary>The reader has hidden the text box to look at the scene, or brought it back.</summary>
    void OnPaused(bool paused);

    /// <summary>
    /// Starts a chat. Emotions may come at any time until the end, which is reported once. <see cref="OnInput"/> ends it, too: the reader
    /// may have tapped something in the scene.
    /// </summary>
    void StartAIChat(AIChatRequest chat, Action<string> onEmotion, Action onDone);

    /// <summary>The same for a chat that ends with the reader's yes or no.</summary>
    void StartAIYesNoChat(AIChatRequest chat, Action<string> onEmotion, Action<bool> onResult);
}

/// <summary>With whom a chat is held and how it opens.</summary>
public sealed record AIChatRequest(string? CommandId, string? Text, string? Profile, int Affection, string? Name);
