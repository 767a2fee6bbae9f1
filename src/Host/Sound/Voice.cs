using System.Numerics;

namespace Storvane.Host;

/// <summary>A clip that is playing: its samples, converted to the mix's rate, to two channels and to the wanted level.</summary>
internal sealed class Voice : IDisposable
{
    private readonly string _name;
    private readonly SampleReader _reader;
    private readonly float[] _buffer;
    private int _buffered;
    private int _next;

    // Four neighbouring frames. What is heard lies between the second and the third, _phase / SoundMix.Rate of the way.
    private Vector2 _before, _from, _to, _after;
    private int _phase;
    private int _framesPastEnd;

    private Ramp _gain;
    private bool _atAttack = true;

    public Voice(SoundClip clip, bool loop)
    {
        _name = clip.Name;
        _reader = clip.Open();
        _buffer = new float[1024 * _reader.Channels];
        Loop = loop;
        (_from, _to, _after) = (Read(), Read(), Read());
    }

    public bool Loop { get; set; }

    /// <summary>Ends the sound: the voice fades out and then is done.</summary>
    public bool IsReleased { get; set; }

    /// <summary>Nothing more will come.</summary>
    public bool IsDone => _framesPastEnd >= 3 || (IsReleased && _gain.IsSilent);

    /// <summary>Adds the next samples to the mix. A held voice falls silent and stays where it is.</summary>
    public void AddTo(Span<Vector2> mix, float gain, bool held)
    {
        var target = held || IsReleased ? 0 : gain;
        // A sound starts at its full level; later it glides.
        if (_atAttack)
            _gain.JumpTo(target);
        else
            _gain.GlideTo(target);

        foreach (ref var frame in mix)
        {
            if (IsDone || (held && _gain.IsSilent))
                return;
            _atAttack = false;
            frame += Heard() * _gain.Next();
            for (_phase += _reader.Rate; _phase >= SoundMix.Rate; _phase -= SoundMix.Rate)
                Advance();
        }
    }

    public void Dispose() => _reader.Dispose();

    /// <summary>Cubic interpolation of the four frames; the second one itself when the rates agree.</summary>
    private Vector2 Heard()
    {
        if (_phase == 0)
            return _from;
        var t = (float)_phase / SoundMix.Rate;
        return _from + (0.5f * t * (_to - _before
            + (t * ((2 * _before) - (5 * _from) + (4 * _to) - _after
            + (t * ((3 * (_from - _to)) + _after - _before))))));
    }

    private void Advance() => (_before, _from, _to, _after) = (_from, _to, _after, Read());

    private Vector2 Read()
    {
        if (_next >= _buffered && !Refill())
        {
            _framesPastEnd++;
            return default;
        }
        var left = _buffer[_next];
        var right = _reader.Channels > 1 ? _buffer[_next + 1] : left;
        _next += _reader.Channels;
        return new(left, right);
    }

    private bool Refill()
    {
        if (_framesPastEnd > 0)
            return false;
        _next = 0;
        try
        {
            _buffered = _reader.Read(_buffer);
            if (_buffered == 0 && Loop)
            {
                _reader.Restart();
                _buffered = _reader.Read(_buffer);
            }
        }
        catch (Exception e)
        {
            Log.Warn($"The sound \"{_name}\" breaks off", e);
            _buffered = 0;
        }
        // A damaged file can be a million times too loud.
        foreach (ref var sample in _buffer.AsSpan(0, _buffered))
            sample = Math.Clamp(sample, -1, 1);
        return _buffered > 0;
    }
}
