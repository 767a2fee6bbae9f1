using Storvane.Host;

namespace Storvane.App;

/// <summary>The time left until a moment. It goes on counting while nobody sees it, and is gone when the moment has come.</summary>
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

    /// <summary>Called when a countdown has run out, or once the label is seen again if it did so unseen.</summary>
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
