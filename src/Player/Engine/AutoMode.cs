namespace Storvane.Player;

/// <summary>Turns pages by itself after the time that it takes to read a line.</summary>
internal sealed class AutoMode(Action<bool> onChanged)
{
    private float _shortestWait = 2;
    private float _waitPerCharacter = 0.03f;
    private float _waitLeft;
    private bool _interrupted;

    public bool IsOn { get; private set; }

    /// <summary>Whether a tap ends auto mode instead of moving the story on.</summary>
    public bool TapStops { get; set; } = true;

    /// <summary>Whether a question ends auto mode for good; otherwise it goes on after the answer.</summary>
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
        _interrupted = !InterruptionEnds;
    }

    public void Resume()
    {
        if (_interrupted && !InterruptionEnds)
            Set(true);
        _interrupted = false;
    }

    /// <summary>From 0, the slowest, to 1.</summary>
    public void SetSpeed(float speed)
    {
        _shortestWait = 3 - 2 * speed;
        _waitPerCharacter = 0.05f - 0.04f * speed;
    }

    public void StartLine(int length) => _waitLeft = Math.Max(_shortestWait, _waitPerCharacter * length);

    /// <summary>Counts down the line's time while auto mode is on. True when it is over.</summary>
    public bool CountDown(float seconds)
    {
        if (IsOn && _waitLeft > 0)
            _waitLeft -= seconds;
        return IsOn && _waitLeft <= 0;
    }
}
