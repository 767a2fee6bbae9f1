using Storvane.Host;

namespace Storvane.Player;

/// <summary>An open dialog.</summary>
public sealed class Modal
{
    internal Modal(Control view, Action? back) => (View, Back) = (view, back);

    internal Control View { get; }

    /// <summary>What the back key does; nothing for a dialog that must be answered.</summary>
    internal Action? Back { get; }
}

/// <summary>A layer that shows the newest of its open dialogs over a dimmed scene; older ones wait below it.</summary>
public class ModalUI : Overlay
{
    private readonly List<Modal> _modals = [];

    public ModalUI()
    {
        Background = Theme.Backdrop;
        FillsWindow = true;
        TakesHits = true;
        Visible = false;
        FadeTime = Theme.Gentle;
    }

    public bool HasModals => _modals.Count > 0;

    /// <summary>Opens a dialog that stays until it is closed.</summary>
    public Modal OpenModal(Control view, Action? back = null)
    {
        var modal = new Modal(view, back);
        _modals.Add(modal);
        Arrange(view);
        Add(view);
        ShowTopmost();
        return modal;
    }

    /// <summary>
    /// Opens a dialog that closes with its first answer and gives it on once. The back key answers too, unless the reader has to choose.
    /// </summary>
    public Modal Ask<T>(Func<Action<T>, Control> makeView, T backAnswer, Action<T>? answered, bool closable = true)
    {
        Modal? modal = null;
        modal = OpenModal(makeView(Answer), closable ? () => Answer(backAnswer) : null);
        return modal;

        void Answer(T answer)
        {
            if (CloseModal(modal))
                answered?.Invoke(answer);
        }
    }

    /// <summary>The same as an awaited question. It is never answered when <see cref="CloseAll"/> takes the dialog away.</summary>
    public Task<T> Ask<T>(Func<Action<T>, Control> makeView, T backAnswer, bool closable = true)
    {
        var answer = new TaskCompletionSource<T>();
        Ask(makeView, backAnswer, answer.SetResult, closable);
        return answer.Task;
    }

    /// <summary>Closes one dialog without an answer; false when it is closed already.</summary>
    public bool CloseModal(Modal? modal)
    {
        if (modal is null || !_modals.Remove(modal))
            return false;
        modal.View.Leave();
        ShowTopmost();
        return true;
    }

    /// <summary>Lets the back key answer the topmost dialog; true when it went away.</summary>
    public bool TryCloseTopmost()
    {
        if (_modals.LastOrDefault() is not { } topmost)
            return false;
        topmost.Back?.Invoke();
        return _modals.LastOrDefault() != topmost;
    }

    public void CloseTopmost() => TryCloseTopmost();

    /// <summary>Closes every dialog; none of them gives an answer.</summary>
    public void CloseAll()
    {
        while (HasModals)
            CloseModal(_modals[^1]);
    }

    /// <summary>A text with one button; the back key counts as pressing it.</summary>
    public virtual void ShowMessage(string? title, string? text, Action? onOK) =>
        Ask<bool>(
            answer => new Dialog(title, text, LocalizedText.Button(MessageKeys.Ok, ButtonLook.Main, () => answer(true))),
            true,
            _ => onOK?.Invoke());

    /// <summary>The same, to be awaited.</summary>
    public Task ShowMessage(string? title, string? text)
    {
        var closed = new TaskCompletionSource();
        ShowMessage(title, text, closed.SetResult);
        return closed.Task;
    }

    /// <summary>Gives a new dialog its place.</summary>
    protected virtual void Arrange(Control view) { }

    /// <summary>The back key is for the dialog in front, also when that has to be answered.</summary>
    protected override bool GoBack()
    {
        var isOpen = HasModals;
        CloseTopmost();
        return isOpen;
    }

    private void ShowTopmost()
    {
        Visible = HasModals;
        foreach (var modal in _modals)
            modal.View.Visible = modal == _modals[^1];
    }
}
