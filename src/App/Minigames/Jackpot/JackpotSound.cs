using Storvane.Host;

namespace Storvane.App;

/// <summary>The jackpot's music and effects, and whether they are heard, which the preferences remember.</summary>
internal sealed class JackpotSound
{
    private const string MutePreference = "jackpot.mute";
    private readonly Preferences _preferences;
    private readonly SoundSource _music;
    private readonly SoundSource _effects;
    private readonly Dictionary<string, SoundClip> _clips = [];
    private bool _isMade;
    private bool _isOpen;

    public JackpotSound(SoundMix mix, Preferences preferences)
    {
        _preferences = preferences;
        (_music, _effects) = (mix.AddSource(), mix.AddSource());
        _music.Loop = true;
    }

    public bool IsOn => _preferences.GetInt(MutePreference) != 1;

    public void Start()
    {
        _isOpen = true;
        Update();
    }

    public void Stop()
    {
        _isOpen = false;
        _music.Stop();
        _effects.Stop();
    }

    public void Toggle()
    {
        _preferences.Set(MutePreference, IsOn ? 1 : 0);
        _preferences.Save();
        Update();
    }

    /// <summary>Plays an effect over those that still sound.</summary>
    public void Play(string name)
    {
        if (IsOn && _clips.TryGetValue(name, out var clip))
            _effects.PlayOnce(clip);
    }

    private void Update()
    {
        _music.Active = _effects.Active = IsOn;
        if (!IsOn || !_isOpen)
            return;
        _music.Play();
        if (_isMade)
            return;

        // The sounds are made when they are wanted for the first time.
        _isMade = true;
        MakeEffects(0);
        MainThread.Beside(JackpotSounds.Music, music =>
        {
            _music.Clip = music;
            Update();
        });
    }

    /// <summary>One after the other, so that the frames keep their pace.</summary>
    private void MakeEffects(int first)
    {
        if (first < JackpotSounds.Effects.Count)
            MainThread.Beside(JackpotSounds.Effects[first], clip =>
            {
                _clips.Add(clip.Name, clip);
                MakeEffects(first + 1);
            });
    }
}
