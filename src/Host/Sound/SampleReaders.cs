using NAudio.Wave;
using NLayer;
using NVorbis;

namespace Storvane.Host;

/// <summary>Samples that are in memory already.</summary>
internal sealed class MemoryReader(float[] samples) : SampleReader
{
    private int _next;

    public override long MeasureLength() => samples.Length / Channels;

    public override int Read(Span<float> target)
    {
        var part = samples.AsSpan(_next, Math.Min(target.Length, samples.Length - _next));
        part.CopyTo(target);
        _next += part.Length;
        return part.Length;
    }

    public override void Restart() => _next = 0;
}

/// <summary>Ogg Vorbis.</summary>
/// <param name="length">
/// In samples of one channel. Where a file was cut, more may lie behind it, and the library would look for the end for ever.
/// </param>
internal sealed class VorbisSampleReader(StreamDecoder decoder, long length) : SampleReader
{
    public override long MeasureLength() => length;

    public override int Read(Span<float> samples) =>
        decoder.Read(samples, 0, (int)Math.Clamp((length - decoder.SamplePosition) * Channels, 0, samples.Length));

    public override void Restart() => decoder.SeekTo(0);
}

/// <summary>MP3 where the system has no library for it. Loops may have a short gap, and hard beats crackle.</summary>
internal sealed class ManagedMpegReader(MpegFile file) : SampleReader
{
    public override long MeasureLength() => file.Length / sizeof(float) / Channels;

    public override int Read(Span<float> samples) => file.ReadSamples(samples);

    public override void Restart() => file.Position = 0;
}

/// <summary>WAV and AIFF, whose samples are stored as they are.</summary>
internal sealed class PlainSampleReader(WaveStream file) : SampleReader
{
    private readonly ISampleProvider _samples = file.ToSampleProvider();

    public override long MeasureLength() => file.Length / file.WaveFormat.BlockAlign;

    public override int Read(Span<float> samples) => _samples.Read(samples);

    public override void Restart() => file.Position = 0;
}
