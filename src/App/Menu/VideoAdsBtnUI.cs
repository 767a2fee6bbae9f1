using Storvane.Host;

namespace Storvane.App;

/// <summary>Offers a film that earns points, or shows how long it is until the next one.</summary>
public sealed class VideoAdsBtnUI : Button
{
    private readonly CountdownLabelUI _counter = new(Theme.Small) { Vertical = Align.Center };
    private readonly Icon _icon = new(Icons.Film, Theme.Amber, 4 * Theme.Step);

    public VideoAdsBtnUI() : base(ButtonLook.Glass)
    {
        Height = 7 * Theme.Step;
        Padding = new Edges(1.5f * Theme.Step, 0);
        Visible = false;
        var row = new Row { Gap = Theme.Step, Vertical = Align.Center };
        row.Add(_icon, _counter);
        Add(row);
        _counter.OnFinished = ShowWhetherReady;
    }

    /// <summary>Seconds until the next film may be watched; zero or less when one can be watched now.</summary>
    public int Timer
    {
        get => _counter.Timer;
        set
        {
            _counter.Timer = value;
            ShowWhetherReady();
        }
    }

    /// <summary>What a tap does while a film may be watched.</summary>
    public Action? Watch
    {
        set => Clicked = () =>
        {
            if (Timer <= 0)
                value?.Invoke();
        };
    }

    private void ShowWhetherReady() => _icon.Color = Timer <= 0 ? Theme.Amber : Theme.Mist;
}
