using Storvane.Host;

namespace Storvane.App;

/// <summary>The jackpot's music and effects, and whether they are heard, which the preferences remember.</summary>
internal sealed class JackpotSound
{
    private const string MutePreference = "jackpot.mute";
    private readonly Preferences _preferences;
    private readonly SoundSource _music;
    private readonly SoundSource _effects;
    private bool _isMade;
    private IReadOnlyDictionary<string, SoundClip> _clips = new Dictionary<string, SoundClip>();

    public JackpotSound(SoundMix mix, Preferences preferences)
    {
        _preferences = preferences;
        (_music, _effects) = (mix.AddSource(), mix.AddSource());
        _music.Loop = true;
    }

    public bool IsOn { get; private set; }

    /// <summary>Called each time that the machine is opened; what is heard is made the first time.</summary>
    public void Start()
    {
        if (!_isMade)
        {
            _isMade = true;
            MainThread.Beside(JackpotSounds.Effects, clips => _clips = clips);
            MainThread.Beside(JackpotSounds.Music, music =>
            {
                _music.Clip = music;
                Apply();
            });
        }
        IsOn = _preferences.GetInt(MutePreference) != 1;
        Apply();
    }

    public void Stop()
    {
        _music.Stop();
        _effects.Stop();
    }

    public void SetOn(bool on)
    {
        IsOn = on;
        _preferences.Set(MutePreference, on ? 0 : 1);
        _preferences.Save();
        Apply();
    }

    /// <summary>Plays an effect over those that still sound.</summary>
    public void Play(string name)
    {
        if (IsOn && _clips.TryGetValue(name, out var clip))
            _effects.PlayOnce(clip);
    }

    private void Apply()
    {
        _music.Active = _effects.Active = IsOn;
        if (IsOn)
            _music.Play();
    }
}
