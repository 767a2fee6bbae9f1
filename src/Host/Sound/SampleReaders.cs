using System.Runtime.InteropServices;
using NAudio.Wave;
using NLayer;
using NVorbis;

namespace Storvane.Host;

/// <summary>Samples that are in memory already.</summary>
internal sealed class MemoryReader(float[] samples) : SampleReader
{
    private int _next;

    public override int Read(Span<float> target)
    {
        var part = samples.AsSpan(_next, Math.Min(target.Length, samples.Length - _next));
        part.CopyTo(target);
        _next += part.Length;
        return part.Length;
    }

    public override void Seek(long frame) => _next = (int)Math.Clamp(frame * Channels, 0, samples.Length);
}

/// <summary>Ogg Vorbis.</summary>
internal sealed class VorbisSampleReader(VorbisReader reader) : SampleReader
{
    public override int Read(Span<float> samples) => reader.ReadSamples(samples);

    public override void Seek(long frame) => reader.SeekTo(frame);

    public override void Dispose() => reader.Dispose();
}

/// <summary>MP3.</summary>
internal sealed class MpegSampleReader(MpegFile file) : SampleReader
{
    public override int Read(Span<float> samples) => file.ReadSamples(samples);

    public override void Seek(long frame) => file.Position = frame * Channels * sizeof(float);

    public override void Dispose() => file.Dispose();
}

/// <summary>WAV and AIFF, whose samples are stored as they are.</summary>
internal sealed class PlainSampleReader(IWaveProvider provider, Action<long> seekByte) : SampleReader
{
    private readonly ISampleProvider _samples = provider.ToSampleProvider();

    public override int Read(Span<float> samples) => _samples.Read(samples);

    public override void Seek(long frame) => seekByte(frame * provider.WaveFormat.BlockAlign);

    public override void Dispose() => (provider as IDisposable)?.Dispose();
}
