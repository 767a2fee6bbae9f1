using System.Numerics;

namespace Storvane.Host;

/// <summary>A place that sound comes from: one clip of its own, looping or not, and any number of one-shots over it.</summary>
public sealed class SoundSource : IDisposable
{
    private readonly SoundMix _mix;
    private readonly List<Voice> _voices = [];
    private Voice? _own;
    private SoundClip? _clip;
    private bool _loop;

    internal SoundSource(SoundMix mix) => _mix = mix;

    /// <summary>The source's own clip. Another one ends the old one's sound and waits at its start for <see cref="Play"/>.</summary>
    public SoundClip? Clip
    {
        get => _clip;
        set
        {
            if (value == _clip)
                return;
            lock (_mix.Gate)
                EndOwn();
            _clip = value;
        }
    }

    public bool Loop
    {
        get => _loop;
        set
        {
            lock (_mix.Gate)
            {
                _loop = value;
                if (_own is not null)
                    _own.Loop = value;
            }
        }
    }

    /// <summary>From 0, silent, to 1; other values are limited to these.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>False pauses all sounds of the source; when it is true again, they go on from there.</summary>
    public bool Active { get; set; } = true;

    /// <summary>Whether the own clip plays; one-shots don't count.</summary>
    public bool IsPlaying
    {
        get
        {
            lock (_mix.Gate)
                return _own is { IsDone: false };
        }
    }

    /// <summary>Starts the own clip, unless it is playing.</summary>
    public void Play()
    {
        if (Clip is null || IsPlaying)
            return;
        var voice = new Voice(Clip, Loop);
        lock (_mix.Gate)
        {
            EndOwn();
            _own = voice;
            _voices.Add(voice);
        }
    }

    /// <summary>Plays a clip once, over whatever the source plays already.</summary>
    public void PlayOnce(SoundClip clip)
    {
        var voice = new Voice(clip, loop: false);
        lock (_mix.Gate)
            _voices.Add(voice);
    }

    /// <summary>Ends every sound of the source, one-shots too. The own clip stays, to be played from its start.</summary>
    public void Stop()
    {
        lock (_mix.Gate)
        {
            EndOwn();
            foreach (var voice in _voices)
                voice.IsReleased = true;
        }
    }

    /// <summary>Takes the source out of the mix.</summary>
    public void Dispose() => _mix.Remove(this);

    internal void AddTo(Span<Vector2> mix)
    {
        var gain = Math.Clamp(Volume, 0, 1);
        for (var i = _voices.Count - 1; i >= 0; i--)
        {
            _voices[i].AddTo(mix, gain, held: !Active);
            if (!_voices[i].IsDone)
                continue;
            _voices[i].Dispose();
            _voices.RemoveAt(i);
        }
    }

    internal void Clear()
    {
        _voices.ForEach(voice => voice.Dispose());
        _voices.Clear();
        _own = null;
    }

    private void EndOwn()
    {
        if (_own is not null)
            _own.IsReleased = true;
        _own = null;
    }
}
