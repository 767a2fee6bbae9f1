using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// Connects the story screen with the engine and the application. It passes on what the story shows, tells the application what is
/// visible, and has paid options bought before the story continues with them.
/// </summary>
public sealed class GameUIBridge : IContentView, IRenderLayer
{
    private readonly GameUIView _view;
    private readonly Content _content;
    private bool _auto;

    public GameUIBridge(GameUIView view, Content content)
    {
        (_view, _content) = (view, content);
        view.TextBox.GoesOnWithTap = () => content.GoesOnWithTap;
        view.TextBox.IsTalking = () => content.IsTalking;
        view.TextBox.AutoClicked = () => content.SetAutoMode(!_auto);
        view.TextBox.CloseClicked = content.Pause;
        view.TextBox.BacklogClicked = () => OnBacklogVisible(true);
        view.Backlog.Closed = () => OnBacklogVisible(false);
        content.View = this;
    }

    /// <summary>The application; set before a chapter plays.</summary>
    public IGameUIListener? Listener { get; set; }

    /// <summary>Whether texts are laid out for Japanese.</summary>
    public bool JapaneseLayout
    {
        get => _view.JapaneseLayout;
        set => _view.JapaneseLayout = value;
    }

    /// <summary>Whether the story's text and dialogs are hidden, as behind a menu.</summary>
    public bool StandsAside
    {
        set => _view.StandsAside = value;
    }

    /// <summary>Gets what the reader types to a character; null gives the text box back to the story.</summary>
    public Action<string>? SubmitHandler
    {
        set => _view.TextBox.SubmitHandler = value;
    }

    public bool IsTypingDone => _view.TextBox.IsTextComplete;

    public int Depth => 10;

    public void SetTextBoxVisible(bool visible)
    {
        _view.TextBox.SetPanelActive(visible);
        Listener?.OnTextBoxVisible(visible);
    }

    public void SetText(string? speaker, string? text)
    {
        _view.TextBox.SetSpeaker(speaker);
        _view.TextBox.SetText(text);
    }

    public void SetBoxOpacity(float opacity) => _view.TextBox.SetOpacity(opacity);

    public void CompleteTyping() => _view.TextBox.CompleteText();

    public void SetAutoIndicator(bool auto)
    {
        _auto = auto;
        _view.TextBox.SetAutoMode(auto);
    }

    public void SetReadyIndicator(bool ready) => _view.TextBox.IsReady = ready;

    public void ClearQuestions()
    {
        _view.Questions.ClearChoices();
        _view.TextBox.IsAsking = false;
        Listener?.OnQuestionsVisible(false);
    }

    public void AddQuestion(string? text, string? purchaseID, string? label, Action onChoice)
    {
        _view.Questions.SetPanelActive(true);
        _view.TextBox.IsAsking = true;
        Listener?.OnQuestionsVisible(true);
        _view.Questions.AddChoice(text, PriceOf(purchaseID), label, () => ProcessQuestion(purchaseID, onChoice));
    }

    /// <summary>Runs <paramref name="onComplete"/> at once if the option is free, otherwise after it has been bought.</summary>
    public void ProcessQuestion(string? purchaseID, Action onComplete)
    {
        if (PriceOf(purchaseID) < 1)
            onComplete();
        else
            Listener!.PurchaseQuestion(purchaseID, onComplete);
    }

    public bool HasDialogs => _view.Modals.HasModals;

    public void CloseModals() => _view.Modals.CloseAll();

    public void ShowPopup(string? title, string? text, Action onClose) => _view.Modals.ShowMessage(title, text, onClose);

    public void ShowYesNoModal(string? title, string? text, Action onYes, Action onNo) =>
        _view.Modals.ShowYesNoModal(title, text, onYes, onNo);

    public void ShowBannerModal(Texture texture, Action onOK, Action onCancel) => _view.Modals.ShowBannerModal(texture, onOK, onCancel);

    public void ShowChapterEnd(bool freeRestart, Action? onRestart, Action? onContinue, Action? onDramaList) =>
        _view.Modals.ShowChapterEnd(freeRestart, onRestart, onContinue, onDramaList);

    public void ShowGameEnd(
        bool freeRestart, Action? onRestartChapter, Action? onRestartEpisode, Action? onSelectSeason, Action? onDramaList) =>
        _view.Modals.ShowGameEnd(freeRestart, onRestartChapter, onRestartEpisode, onSelectSeason, onDramaList);

    /// <summary>Lets the back key answer the topmost dialog; true when that closed it.</summary>
    public bool TryCloseTopmost() => _view.Modals.TryCloseTopmost();

    public void HideBacklog() => _view.Backlog.SetVisible(false);

    /// <summary>Opens the backlog unless it is blank, and tells the application, which pauses the story behind it.</summary>
    public void OnBacklogVisible(bool visible)
    {
        if (Listener is not { } listener)
            return;
        if (visible)
        {
            var text = listener.GetBacklogText();
            visible = !string.IsNullOrWhiteSpace(text);
            if (visible)
                _view.ShowBacklog(text!, _content.Speakers);
        }
        listener.OnBacklogVisible(visible);
    }

    public void RenderTo(RenderTarget target) => _view.RenderTo(target);

    public void SetVisible(bool visible) => _view.Visible = visible;

    private int PriceOf(string? purchaseID) => Listener?.GetQuestionPrice(purchaseID) ?? 0;
}
