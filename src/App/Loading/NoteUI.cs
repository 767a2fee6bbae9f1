using System.Numerics;
using Storvane.Host;

namespace Storvane.App;

/// <summary>
/// Notes that need no answer. One after the other appears near the upper edge, and goes after a moment or with a tap.
/// They wait while this control is hidden.
/// </summary>
internal sealed class NoteUI : Overlay
{
    private const float SecondsToRead = 6;
    private static readonly ButtonLook Look = new(Theme.Panel, Theme.Paper);

    private readonly Queue<(string Title, string Text)> _news = [];
    private readonly Label _title = new("", Theme.Small with { Color = Theme.Cream, Bold = true, Align = TextAlign.Center });
    private readonly Label _text = new("", Theme.Small with { Color = Theme.Paper, Align = TextAlign.Center });
    private readonly Button _card;
    private float _left;

    public NoteUI()
    {
        _card = new Button(Look, () => _left = 0)
        {
            Visible = false,
            FadeTime = 2 * Theme.Gentle,
            FadeSlide = new Vector2(0, -2 * Theme.Step),
            Padding = new Edges(3 * Theme.Step, 2 * Theme.Step),
            Margin = new Edges(Theme.Padding, 12 * Theme.Step, Theme.Padding, 0), // under the menu's buttons
            MaxWidth = 60 * Theme.Step,
            Horizontal = Align.Center,
            Vertical = Align.Start,
        };
        var words = new Column { Gap = Theme.Step / 2 };
        words.Add(_title, _text);
        _card.Add(words);
        Add(_card);
    }

    public void Show(string title, string text) => _news.Enqueue((title, text));

    protected override void Tick(Input input, float seconds)
    {
        _left -= seconds;
        if (_left <= 0)
            ShowNext();
        base.Tick(input, seconds);
    }

    /// <summary>Shows the next note once the last one has faded out.</summary>
    private void ShowNext()
    {
        _card.Visible = false;
        if (_left > -_card.FadeTime || !_news.TryDequeue(out var news))
            return;
        (_title.Text, _text.Text) = news;
        _text.Visible = news.Text.Length > 0;
        (_card.Visible, _left) = (true, SecondsToRead);
    }
}
