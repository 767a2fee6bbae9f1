using Storvane.Host;
using Storvane.Player;

namespace Storvane.App;

/// <summary>The story's settings: volume, text background, speed of auto-play and text animation.</summary>
public sealed class GameSettingsUI : Column
{
    public enum SliderID
    {
        MainVolume,
        TextBackgroundAlpha,
        AutoModeSpeed,
    }

    private readonly Dictionary<SliderID, Slider> _sliders = [];
    private readonly Toggle _textAnimation = new();

    public GameSettingsUI()
    {
        // Leaves the whole text box to be seen below the page.
        Gap = 0;
        AddSlider(SliderID.MainVolume, "SETTING_VOLUME");
        AddSlider(SliderID.TextBackgroundAlpha, "SETTING_TEXT_BACKGROUND");
        AddSlider(SliderID.AutoModeSpeed, "SETTING_AUTO_SPEED");
        var row = new Row { MinHeight = Theme.Touch };
        var caption = Caption("SETTING_TEXT_ANIMATION");
        caption.Grow = 1;
        row.Add(caption, _textAnimation);
        Add(row);
    }

    /// <summary>Shows a value and reports the reader's changes of it.</summary>
    public void SetSlider(SliderID id, float value, Action<float> changed)
    {
        var slider = _sliders[id];
        slider.Changed = null;
        slider.Value = value;
        slider.Changed = changed;
    }

    /// <summary>Shows a value and reports the reader's changes of it.</summary>
    public void SetTextAnimation(bool value, Action<bool> changed)
    {
        _textAnimation.Changed = null;
        _textAnimation.Value = value;
        _textAnimation.Changed = changed;
    }

    private void AddSlider(SliderID id, string key)
    {
        var setting = new Column { Gap = 0 };
        setting.Add(Caption(key), _sliders[id] = new Slider());
        Add(setting);
    }

    private static Label Caption(string key)
    {
        var label = new Label(key, Theme.Body) { Vertical = Align.Center };
        LocalizedText.LocalizeLabel(label);
        return label;
    }
}
