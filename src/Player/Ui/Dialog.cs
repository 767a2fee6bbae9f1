using System.Numerics;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>
/// A panel in the middle of the screen: an optional caption, a text that scrolls when it is long, and buttons.
/// Special dialogs put more between text and buttons.
/// </summary>
public class Dialog : Column
{
    private const float WidthInRow = 17 * Theme.Step;

    /// <summary>A longer caption would have to shrink beside another button.</summary>
    private const float LongestInRow = 28 * Theme.Step;

    public Dialog(string? caption, string? text, params ReadOnlySpan<Button> buttons)
    {
        Background = Theme.Panel;
        Padding = new Edges(5 * Theme.Step);
        Gap = 3 * Theme.Step;
        Margin = new Edges(Theme.Padding);
        MaxWidth = 76 * Theme.Step;
        Vertical = Align.Center;
        FadeTime = Theme.Gentle;
        FadeSlide = new Vector2(0, 2 * Theme.Step);

        if (!string.IsNullOrEmpty(caption))
            Add(new Label(caption, Theme.Title with { Align = TextAlign.Center }) { MinSize = Theme.SmallText });
        Message = new Label(text ?? "", Theme.Body with { Align = TextAlign.Center });
        if (!string.IsNullOrEmpty(text))
            Add(new ScrollView(Message) { Grow = 1 });
        if (buttons.Length > 0)
            AddAnswers(buttons);
    }

    public Label Message { get; }

    /// <summary>A question to agree to or not.</summary>
    public static Dialog YesNo(string? caption, string? text, Action<bool> answer) =>
        new(caption, text,
            LocalizedText.Button(MessageKeys.No, ButtonLook.Plain, () => answer(false)),
            LocalizedText.Button(MessageKeys.Yes, ButtonLook.Main, () => answer(true)));

    /// <summary>
    /// Puts two buttons with short captions side by side, and any others below each other. Enter presses the main or only one.
    /// </summary>
    protected void AddAnswers(params ReadOnlySpan<Button> buttons)
    {
        Line answers = buttons is [var left, var right] && IsShort(left) && IsShort(right) ? new Row() : new Column();
        answers.Margin = new Edges(0, Theme.Step, 0, 0);
        foreach (var button in buttons)
        {
            if (answers is Row)
                (button.Grow, button.MinWidth, button.Padding) = (1, WidthInRow, new Edges(2 * Theme.Step, 0));
            button.TakesEnter = buttons.Length == 1 || button.Look == ButtonLook.Main;
            answers.Add(button);
        }
        Add(answers);

        static bool IsShort(Button button) => button.Caption is not { UnwrappedWidth: > LongestInRow };
    }
}
