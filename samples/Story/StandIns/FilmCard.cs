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

    public FilmCard(int seconds, Action close)
        : this(seconds, new Button(new LocalizedText("TEST_AD_LEAVE"), ButtonLook.Plain, close)) { }

    private FilmCard(int seconds, Button close)
        : base(new LocalizedText("TEST_AD_TITLE"), new LocalizedText(seconds > 0 ? "TEST_AD_TEXT" : "TEST_AD_PAGE"), close) =>
        (_left, _close) = (seconds, close);

    public bool IsOver => _left <= 0;

    protected override void Tick(Input input, float seconds)
    {
        _left -= seconds;
        _close.Look = IsOver ? ButtonLook.Main : ButtonLook.Plain;
        _close.Caption!.Style = _close.Caption.Style with { Color = _close.Look.Ink };
        _close.Caption.Text = IsOver
            ? new LocalizedText("TEST_AD_DONE")
            : LocalizedText.Format("TEST_AD_LEAVE", (int)MathF.Ceiling(_left));
        base.Tick(input, seconds);
    }
}
