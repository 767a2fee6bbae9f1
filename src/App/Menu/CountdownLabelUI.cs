using Storvane.Host;

namespace Storvane.App;

/// <summary>Counts down to a moment, also while it is hidden, and disappears when the moment has come.</summary>
public sealed class CountdownLabelUI : Overlay
{
    private readonly Label _text;
    private DateTimeOffset _end;

    public CountdownLabelUI(TextStyle style)
    {
        _text = new Label("", style) { Wraps = false, Vertical = Align.Center };
        Add(_text);
        Timer = 0;
    }

    /// <summary>Seconds left; zero or less once the moment has passed.</summary>
    public int Timer
    {
        get => (int)Math.Ceiling((_end - DateTimeOffset.UtcNow).TotalSeconds);
        set
        {
            _end = DateTimeOffset.UtcNow.AddSeconds(value);
            Update();
        }
    }

    /// <summary>Called when the countdown has run out. If its page was closed then, it is called when the page opens again.</summary>
    public Action? OnFinished { get; set; }

    protected override void Tick(Input input, float seconds)
    {
        var wasCounting = Visible;
        Update();
        if (wasCounting && !Visible)
            OnFinished?.Invoke();
        base.Tick(input, seconds);
    }

    private void Update()
    {
        var left = TimeSpan.FromSeconds(Timer);
        Visible = left > TimeSpan.Zero;
        if (Visible)
            _text.Text = left.ToString(@"hh\:mm\:ss");
    }
}
