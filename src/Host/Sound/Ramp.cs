namespace Storvane.Host;

/// <summary>
/// A level that glides to its target instead of jumping, so that nothing clicks. It arrives after one frame of the story, when a
/// fade sets the next target: so the fade's steps become a smooth line.
/// </summary>
internal struct Ramp(float value)
{
    private const int Frames = SoundMix.Rate / 30;

    private float _step;
    private int _left;

    public float Value { get; private set; } = value;

    public float Target { get; private set; } = value;

    public readonly bool IsSilent => Value == 0 && Target == 0;

    public void GlideTo(float target)
    {
        if (target == Target)
            return;
        Target = target;
        _left = Frames;
        _step = (target - Value) / Frames;
    }

    public void JumpTo(float target) => (Value, Target, _left) = (target, target, 0);

    public float Next()
    {
        if (_left == 0)
            return Value;
        var value = Value;
        Value = --_left == 0 ? Target : value + _step;
        return value;
    }
}
