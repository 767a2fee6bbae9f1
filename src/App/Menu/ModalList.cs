using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>Asks for one of several texts; answers null when it is dismissed.</summary>
public sealed class ModalList : Dialog
{
    /// <param name="selected">The text that is chosen at first; the first one if it isn't there.</param>
    public ModalList(string message, IReadOnlyList<string> items, Action<string?> answer, string? selected = null, bool closable = false)
        : base(null, message)
    {
        var list = new DropDown(items) { Selected = Math.Max(0, items.ToList().IndexOf(selected!)) };
        Add(list);
        var ok = LocalizedText.Button(MessageKeys.Ok, ButtonLook.Main, () => answer(items.ElementAtOrDefault(list.Selected)));
        if (closable)
            AddAnswers(LocalizedText.Button("BUTTON_CANCEL", ButtonLook.Plain, () => answer(null)), ok);
        else
            AddAnswers(ok);
    }
}
