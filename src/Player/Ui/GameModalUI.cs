using Storvane.Host;

namespace Storvane.Player;

/// <summary>The dialogs of the story screen. They take the place of the text, and the picture stays as it is.</summary>
public sealed class GameModalUI : ModalUI
{
    /// <summary>Where to break the lines of Japanese messages; 0 leaves that to the label.</summary>
    public int JapaneseCharsPerLine { get; set; } = 16;

    public override void ShowMessage(string? title, string? text, Action? onOK) =>
        base.ShowMessage(title, JpLineBreaker.IsMostlyJapanese(text) ? StoryText.BreakJapanese(text!, JapaneseCharsPerLine) : text, onOK);

    public void ShowYesNoModal(string? title, string? text, Action? onYes, Action? onNo) =>
        Ask<bool>(answer => Dialog.YesNo(title, text, answer), false, yes => (yes ? onYes : onNo)?.Invoke());

    /// <summary>Shows a banner, whose link the reader follows with "OK". Without a picture it counts as cancelled.</summary>
    public void ShowBannerModal(Texture? texture, Action? onOK, Action onCancel)
    {
        if (texture is not { Disposed: false })
            onCancel();
        else
            Ask<bool>(answer => new ModalAd(texture, answer), false, follow => (follow ? onOK : onCancel)?.Invoke());
    }

    /// <summary>
    /// Asks how to go on after a chapter. It stays open, may answer repeatedly, and goes only with <see cref="ModalUI.CloseAll"/>.
    /// </summary>
    public void ShowChapterEnd(bool freeRestart, Action? onRestart, Action? onContinue, Action? onDramaList)
    {
        var restart = freeRestart
            ? LocalizedText.Button(MessageKeys.RestartFree, ButtonLook.Plain, onRestart)
            : WithTicket(LocalizedText.Button(MessageKeys.RestartTicket, ButtonLook.Plain, onRestart));
        OpenLasting(MessageKeys.ChapterEnd,
            WithTicket(LocalizedText.Button(MessageKeys.Continue, ButtonLook.Main, onContinue)),
            restart,
            MoreStories(onDramaList));
    }

    /// <summary>Asks how to go on after the last chapter of an episode; it stays open like the end of a chapter.</summary>
    public void ShowGameEnd(
        bool freeRestart, Action? onRestartChapter, Action? onRestartEpisode, Action? onSelectSeason, Action? onDramaList)
    {
        var restart = LocalizedText.Button(MessageKeys.RestartChapter, ButtonLook.Plain, onRestartChapter);
        OpenLasting(MessageKeys.GameEnd,
            Optional(MessageKeys.SelectSeason, ButtonLook.Main, onSelectSeason),
            freeRestart ? restart : WithTicket(restart),
            LocalizedText.Button(MessageKeys.RestartEpisode, ButtonLook.Plain, onRestartEpisode),
            MoreStories(onDramaList));
    }

    protected override void Arrange(Control view)
    {
        view.Vertical = Align.End;
        view.Margin = new Edges(3 * Theme.Step);
        view.MaxWidth = GameTextUI.Widest;
        if (view is Dialog dialog)
            (dialog.Padding, dialog.Gap) = (new Edges(4 * Theme.Step, 3 * Theme.Step), 1.5f * Theme.Step);
    }

    private void OpenLasting(string messageKey, params Button?[] buttons)
    {
        var dialog = new Dialog(null, messageKey, [.. buttons.OfType<Button>()]);
        LocalizedText.LocalizeLabel(dialog.Message);
        OpenModal(dialog);
    }

    private static Button? Optional(string key, ButtonLook look, Action? clicked) =>
        clicked is null ? null : LocalizedText.Button(key, look, clicked);

    /// <summary>Leads out of the program, and comes where the reader has just been tapping on and perhaps still does.</summary>
    private static Button? MoreStories(Action? clicked)
    {
        var button = Optional(MessageKeys.StoryList, ButtonLook.Plain, clicked);
        button?.TimeToSee = 1;
        return button;
    }

    /// <summary>Marks a button whose action costs a ticket.</summary>
    private static Button WithTicket(Button button)
    {
        var ticket = new Icon(Icons.Ticket, button.Look == ButtonLook.Main ? button.Look.Ink : Theme.Amber) { Horizontal = Align.Start };
        button.Caption!.Margin = new Edges(ticket.Width!.Value + Theme.Step, 0);
        button.Add(ticket);
        return button;
    }
}
