namespace Storvane.Player;

/// <summary>A value over a particle's life: it may first grow from nothing to its start, then eases to its end.</summary>
internal readonly struct LifeCurve
{
    private readonly float start;
    private readonly float change;
    private readonly float duration;
    private readonly EasingFunction ease;
    private readonly float growDuration;
    private readonly EasingFunction growEase;

    public LifeCurve(float lifetime, float start, float end, string? ease, float growShare = 0, string? growEase = null)
    {
        this.start = start;
        change = end - start;
        duration = lifetime * (1 - growShare);
        this.ease = ParticleEasing.FromName(ease);
        growDuration = lifetime * growShare;
        this.growEase = ParticleEasing.FromName(string.IsNullOrEmpty(growEase) ? "easeInSine" : growEase);
    }

    public float At(float age)
    {
        if (age < growDuration)
            return growEase(age, 0, start, growDuration);
        return duration > 0 ? ease(Math.Min(age - growDuration, duration), start, change, duration) : start + change;
    }
}
