using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>The menu's dialogs, each an awaited question. Dismissing one is an answer too: no, none or 0.</summary>
public sealed class MenuModalUI : ModalUI
{
    public Task<bool> ShowConfirm(string? title, string? text) => Ask<bool>(answer => Dialog.YesNo(title, text, answer), false);

    public Task<string?> ShowList(string message, IReadOnlyList<string> items, string? selected = null) =>
        Ask<string?>(answer => new ModalList(message, items, answer, selected, closable: true), null);

    public Task<string?> ShowNameInput(string message, string? text, int limit, bool closable) =>
        Ask<string?>(answer => new ModalInput(message, text, limit, answer, closable), null, closable);

    public Task ShowLoginBonus(int rubies) =>
        ShowBonus(rubies, "LOGIN_BONUS_TITLE", rubies == 1 ? "LOGIN_BONUS_RUBY_MESSAGE" : "LOGIN_BONUS_RUBIES_MESSAGE", Align.Center);

    /// <summary>
    /// Stands low, so that the chapter's last picture stays in sight. The story may have words of its own for a chapter: their keys end
    /// in its id.
    /// </summary>
    public Task ShowEpisodeBonus(int rubies, string? chapterId)
    {
        var key = rubies == 1 ? "CHAPTER_COMPLETE_BONUS_RUBY_MESSAGE" : "CHAPTER_COMPLETE_BONUS_RUBIES_MESSAGE";
        var ownKey = $"{key}_{chapterId}";
        return ShowBonus(rubies, "CHAPTER_COMPLETE_BONUS_TITLE", LocalizedText.HasWords(ownKey) ? ownKey : key, Align.End);
    }

    /// <summary>True when the reader wants to get more.</summary>
    public Task<bool> ShowNotEnoughRuby(string? message) => ShowNotEnough(message ?? new LocalizedText("MS_NOT_ENOUGH_RUBY"));

    /// <summary>True when the reader wants to get more.</summary>
    public Task<bool> ShowNotEnoughTicket(string? message) => ShowNotEnough(message ?? new LocalizedText("GET_TICKET_NOW"));

    /// <summary>The number of stars.</summary>
    public Task<int> ShowReview() => Ask<int>(answer => new ModalReview(answer) { Vertical = Align.End }, 0);

    /// <summary>Shows a picture and disposes of it afterwards. True when the reader followed it.</summary>
    public async Task<bool> ShowAd(Texture? picture) =>
        picture is not null && await Ask<bool>(answer => new ModalAd(picture, answer) { Left = picture.Dispose }, false);

    private Task ShowBonus(int rubies, string captionKey, string messageKey, Align place)
    {
        var message = LocalizedText.Format(messageKey, rubies);
        return Ask<bool>(answer => new ModalPrize(new LocalizedText(captionKey), message, answer) { Vertical = place }, true);
    }

    private Task<bool> ShowNotEnough(string message) =>
        Ask<bool>(
            answer => new Dialog(null, message,
                LocalizedText.Button("BUTTON_NOT_NOW", ButtonLook.Plain, () => answer(false)),
                LocalizedText.Button("BUTTON_GET_MORE", ButtonLook.Main, () => answer(true))),
            false);
}
