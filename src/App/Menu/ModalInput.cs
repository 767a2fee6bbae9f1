/*
 * Shows a message with a text field and hands the typed text to the answer callback. The OK button
 * and the field's own submission share one local function, so both give the text as it stands,
 * while the cancel button gives null.
 */
using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>Asks for a name of letters and digits; answers null when it is dismissed.</summary>
public sealed class ModalInput : Dialog
{
    private readonly TextField _field = new() { Accepts = char.IsLetterOrDigit };

    public ModalInput(string message, string? text, int limit, Action<string?> answer, bool closable) : base(null, message)
    {
        (_field.Limit, _field.Text, _field.Submitted) = (limit, text ?? "", Submit);
        Add(_field);
        var ok = LocalizedText.Button(MessageKeys.Ok, ButtonLook.Main, Submit);
        if (closable)
            AddAnswers(LocalizedText.Button("BUTTON_CANCEL", ButtonLook.Plain, () => answer(null)), ok);
        else
            AddAnswers(ok);

        void Submit() => answer(_field.Text);
    }

    protected override void OnShown(bool shown)
    {
        if (!shown)
            return;
        Screen!.Focus = _field;
        // With the preset text selected, the first key typed replaces it.
        _field.SelectAll();
    }
}
