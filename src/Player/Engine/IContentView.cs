using Storvane.Host;

namespace Storvane.Player;

/// <summary>The story screen as <see cref="Content"/> drives it: lines, questions and dialogs.</summary>
public interface IContentView
{
    void SetTextBoxVisible(bool visible);

    /// <summary>Shows a line, letter by letter if the view supports that. Without a speaker no name is shown.</summary>
    void SetText(string? speaker, string? text);

    void SetBoxOpacity(float opacity);

    /// <summary>Shows the whole line at once.</summary>
    void CompleteTyping();

    bool IsTypingDone { get; }

    void SetAutoIndicator(bool auto);

    /// <summary>Shows whether the page has played to its end.</summary>
    void SetReadyIndicator(bool ready);

    void ClearQuestions();

    /// <summary>Adds an option. The callback runs when the reader has taken it, and paid for it if it has a price.</summary>
    void AddQuestion(string? text, string? purchaseID, string? label, Action onChoice);

    /// <summary>Closes every popup and banner without their callbacks.</summary>
    void CloseModals();

    void ShowPopup(string? title, string? text, Action onClose);

    /// <summary>Calls one of the two, once.</summary>
    void ShowYesNoModal(string? title, string? text, Action onYes, Action onNo);

    /// <summary>Calls <paramref name="onOK"/> when the banner is tapped or <paramref name="onCancel"/> when it is closed, once.</summary>
    void ShowBannerModal(Texture texture, Action onOK, Action onCancel);
}
