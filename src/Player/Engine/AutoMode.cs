namespace Storvane.Player;

/// <summary>Lets the story go on by itself when the reader has had the time to read a line.</summary>
internal sealed class AutoMode(Action<bool> onChanged)
{
    private float shortestWait = 2;
    private float waitPerCharacter = 0.03f;
    private float waitLeft;
    private bool interrupted;

    public bool IsOn { get; private set; }

    /// <summary>A tap only switches auto mode off.</summary>
    public bool TapStops { get; set; } = true;

    /// <summary>What the reader must answer ends auto mode, instead of holding it until the answer.</summary>
    public bool InterruptionEnds { get; set; } = true;

    public void Set(bool on)
    {
        if (IsOn == on)
            return;
        IsOn = on;
        onChanged(on);
    }

    public void Interrupt()
    {
        if (!IsOn)
            return;
        Set(false);
        interrupted = !InterruptionEnds;
    }

    public void Resume()
    {
        if (interrupted && !InterruptionEnds)
            Set(true);
        interrupted = false;
    }

    /// <summary>From 0, the slowest, to 1.</summary>
    public void SetSpeed(float speed)
    {
        shortestWait = 3 - 2 * speed;
        waitPerCharacter = 0.05f - 0.04f * speed;
    }

    public void StartLine(int length) => waitLeft = Math.Max(shortestWait, waitPerCharacter * length);

    /// <summary>Takes time off the line while auto mode is on. True when it has had all of it.</summary>
    public bool CountDown(float seconds)
    {
        if (IsOn && waitLeft > 0)
            waitLeft -= seconds;
        return IsOn && waitLeft <= 0;
    }
}
