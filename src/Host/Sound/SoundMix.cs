using System.Numerics;
using System.Runtime.InteropServices;

namespace Storvane.Host;

/// <summary>Adds up all sounds. The sound device, or a test, asks for the next samples as it needs them.</summary>
public sealed class SoundMix
{
    /// <summary>Samples of one channel in a second. There are two channels.</summary>
    public const int Rate = 44100;

    private readonly List<SoundSource> _sources = [];
    private Ramp _master = new(1);
    private float _level;

    /// <summary>The level of the whole mix in decibels; 0 leaves the sounds as they are.</summary>
    public float MasterLevel
    {
        get => _level;
        set
        {
            lock (Gate)
            {
                _level = value;
                _master.GlideTo(MathF.Pow(10, value / 20));
            }
        }
    }

    /// <summary>Locked while the sources change or are mixed.</summary>
    internal Lock Gate { get; } = new();

    public SoundSource AddSource()
    {
        var source = new SoundSource(this);
        lock (Gate)
            _sources.Add(source);
        return source;
    }

    /// <summary>Writes the next samples, left and right in turn.</summary>
    public void Read(Span<float> samples)
    {
        var frames = MemoryMarshal.Cast<float, Vector2>(samples);
        samples.Clear();
        lock (Gate)
        {
            foreach (var source in _sources)
                source.AddTo(frames);
            foreach (ref var frame in frames)
                frame *= _master.Next();
        }
    }

    internal void Remove(SoundSource source)
    {
        lock (Gate)
        {
            _sources.Remove(source);
            source.Clear();
        }
    }
}
