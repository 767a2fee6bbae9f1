namespace Storvane.Player;

/// <summary>
/// Hears from <see cref="Content"/> where the story goes. A reported position comes before the story moves there, so the story
/// variables of this very moment belong to it: save both together, because a resumed story runs the statements at its position.
/// </summary>
public interface IFlowListener
{
    /// <summary>The reader goes on to this command or step.</summary>
    void OnInput(string nextCommandId);

    /// <summary>The reader took an option. False refuses it: the options stay.</summary>
    bool OnChoice(string? commandId, string nextCommandId, string? purchaseId);

    void OnChapterEnd(string? commandId);

    void OnJumpToChapter(string? commandId, string? nextChapterId);

    void OnEpisodeEnd(string? commandId);

    /// <summary>The reader has hidden the text box to look at the scene, or brought it back.</summary>
    void OnPaused(bool paused);

    /// <summary>Starts a chat. Emotions may come at any time until the end, which is reported once.</summary>
    void StartAIChat(AIChatRequest chat, Action<string> onEmotion, Action onDone);

    /// <summary>The same for a chat that ends with the reader's yes or no.</summary>
    void StartAIYesNoChat(AIChatRequest chat, Action<string> onEmotion, Action<bool> onResult);
}

/// <summary>With whom a chat is held and how it opens.</summary>
public sealed record AIChatRequest(string? CommandId, string? Text, string? Profile, int Affection, string? Name);
