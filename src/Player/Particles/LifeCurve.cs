namespace Storvane.Player;

/// <summary>A value over a particle's life: it may first grow from nothing to its start, then eases to its end.</summary>
internal readonly struct LifeCurve
{
    private readonly float _start;
    private readonly float _change;
    private readonly float _duration;
    private readonly EasingFunction _ease;
    private readonly float _growDuration;
    private readonly EasingFunction _growEase;

    public LifeCurve(float lifetime, float start, float end, string? ease, float growShare = 0, string? growEase = null)
    {
        _start = start;
        _change = end - start;
        _duration = lifetime * (1 - growShare);
        _ease = ParticleEasing.FromName(ease);
        _growDuration = lifetime * growShare;
        _growEase = ParticleEasing.FromName(string.IsNullOrEmpty(growEase) ? "easeInSine" : growEase);
    }

    public float At(float age)
    {
        if (age < _growDuration)
            return _growEase(age, 0, _start, _growDuration);
        return _duration > 0 ? _ease(Math.Min(age - _growDuration, _duration), _start, _change, _duration) : _start + _change;
    }
}
