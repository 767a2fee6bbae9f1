namespace Storvane.Player;

/// <summary>The reader's settings that modules apply. The application derives its stored settings from this class.</summary>
public class EngineSettings
{
    /// <summary>Loudness of everything, 0 to 1.</summary>
    public float mainVolume = 1;

    /// <summary>Opacity of the text box's background, 0 to 1.</summary>
    public float textBackgroundAlpha = 0.6f;

    /// <summary>How soon auto mode goes on, 0 (slowest) to 1.</summary>
    public float autoModeSpeed = 0.5f;

    /// <summary>Whether lines type out character by character.</summary>
    public bool textAnimation = true;
}
