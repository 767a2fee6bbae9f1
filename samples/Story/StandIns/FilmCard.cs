using Storvane.Host;
using Storvane.Player;

namespace Storvane.Samples.Story;

/// <summary>
/// A test advertisement: a film that the reader can watch to its end or leave, or with 0 seconds a page to close.
/// </summary>
internal sealed class FilmCard : Dialog
{
    private readonly Button _close;
    private float _left;

    public FilmCard(int seconds, Action<bool> answer)
        : this(seconds, new Button(new LocalizedText("TEST_AD_LEAVE"), ButtonLook.Plain), answer) { }

    private FilmCard(int seconds, Button close, Action<bool> answer)
        : base(new LocalizedText("TEST_AD_TITLE"), new LocalizedText(seconds > 0 ? "TEST_AD_TEXT" : "TEST_AD_PAGE"), close)
    {
        (_left, _close) = (seconds, close);
        _close.Clicked = () => answer(_left <= 0);
    }

    protected override void Tick(Input input, float seconds)
    {
        _left -= seconds;
        _close.Look = _left > 0 ? ButtonLook.Plain : ButtonLook.Main;
        _close.Caption!.Style = _close.Caption.Style with { Color = _close.Look.Ink };
        _close.Caption.Text = _left > 0
            ? LocalizedText.Format("TEST_AD_LEAVE", (int)MathF.Ceiling(_left))
            : new LocalizedText("TEST_AD_DONE");
        base.Tick(input, seconds);
    }
}
