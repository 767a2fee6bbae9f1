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

/// <summary>
/// Shows the newest of its open dialogs; older ones show again when it closes. The scene behind is dimmed, except for a dialog that
/// stands at the bottom and so leaves it in sight.
/// </summary>
public class ModalUI : Veil
{
    private readonly List<Modal> _modals = [];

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
    /// Opens a dialog that closes with its first answer. The back key gives <paramref name="backAnswer"/>, unless the reader has to choose.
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

    /// <summary>The same as a task, which never ends if <see cref="CloseAll"/> closes the dialog.</summary>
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

    /// <summary>Lets the back key answer the topmost dialog; true when that closed it.</summary>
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

    /// <summary>The same as a task.</summary>
    public Task ShowMessage(string? title, string? text)
    {
        var closed = new TaskCompletionSource();
        ShowMessage(title, text, closed.SetResult);
        return closed.Task;
    }

    /// <summary>Called before a dialog opens, to set its place and size.</summary>
    protected virtual void Arrange(Control view) { }

    /// <summary>Keeps the back key from what lies below, even if the open dialog ignores it.</summary>
    protected override bool GoBack()
    {
        var isOpen = HasModals;
        CloseTopmost();
        return isOpen;
    }

    private void ShowTopmost()
    {
        Visible = HasModals;
        if (_modals.LastOrDefault() is { } topmost)
            BackgroundOpacity = topmost.View.Vertical == Align.End ? 0 : 1;
        foreach (var modal in _modals)
            modal.View.Visible = modal == _modals[^1];
    }
}
