using SkiaSharp;

namespace Storvane.Host;

/// <summary>Dims the whole window under what it holds, even if it is smaller itself, and takes all presses there. First hidden.</summary>
public class Veil : Overlay
{
    public Veil()
    {
        Background = Theme.Backdrop;
        TakesHits = true;
        Visible = false;
        FadeTime = Theme.Gentle;
    }

    private protected override SKRect BackgroundBox => Screen?.Box ?? Box;
}
