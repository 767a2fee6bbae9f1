using System.Numerics;
using Storvane.Host;

namespace Storvane.Player;

/// <summary>The options of a question, one button each.</summary>
public sealed class QuestionUI : Overlay
{
    private readonly Column _choices = new();
    private readonly ScrollView _scroll;
    private bool _answered;

    public QuestionUI()
    {
        Padding = new Edges(Theme.Step, 0);
        MaxWidth = 84 * Theme.Step;
        Vertical = Align.End; // just above the text: faces are higher up
        Visible = false;
        FadeTime = Theme.Gentle;
        FadeSlide = new Vector2(0, 2 * Theme.Step);
        _choices.Padding = new Edges(Theme.Padding + Theme.Step); // room for the shadows
        Add(_scroll = new ScrollView(_choices));
    }

    /// <summary>Whether options are Japanese: plain text that may break between any two characters.</summary>
    public bool JapaneseLayout { get; set; }

    public void SetPanelActive(bool active) => Visible = active;

    public void AddChoice(string? text, int price, string? label, Action clicked)
    {
        if (_answered)
        {
            _choices.Clear();
            _scroll.Position = 0;
            _answered = false;
        }
        text ??= "";
        if (JapaneseLayout)
            text = StoryText.NoBreakSpaces(new RichTextMarkup(text).GetPlainText());
        _choices.Add(new QuestionChoiceUI(text, price, isChat: label == "ai", clicked));
    }

    /// <summary>Hides the options. They are removed only when the next question comes, so that they can fade out.</summary>
    public void ClearChoices()
    {
        _answered = true;
        SetPanelActive(false);
    }
}
