using NAudio.Wave;
using NLayer;
using NVorbis;

namespace Storvane.Host;

/// <summary>A piece of sound to play: decoded whole for short effects, or kept as it came and decoded while it plays.</summary>
public sealed class SoundClip
{
    /// <summary>Samples. A longer clip is streamed even when asked for whole: a small file can hold hours of silence.</summary>
    private const int LongestWhole = 60 * 48000 * 2;

    private readonly Func<SampleReader> _open;

    private SoundClip(string name, SampleReader first, Func<SampleReader> open)
    {
        Name = name;
        Length = first.Length;
        Rate = first.Rate;
        Channels = first.Channels;
        _open = open;
    }

    /// <summary>Two clips of one name count as the same music.</summary>
    public string Name { get; }

    /// <summary>In samples of one channel.</summary>
    public long Length { get; }

    /// <summary>Samples of one channel in a second.</summary>
    public int Rate { get; }

    public int Channels { get; }

    public double Seconds => (double)Length / Rate;

    /// <summary>
    /// Reads Ogg Vorbis, WAV, AIFF or MP3, told apart by their first bytes. May run on any thread.
    /// Throws <see cref="InvalidDataException"/> when the bytes are none of them, or broken.
    /// </summary>
    public static SoundClip FromBytes(string name, byte[] bytes, bool streamed = false)
    {
        SampleReader OpenStreamed() => OpenReader(name, bytes);

        using var reader = OpenStreamed();
        if (streamed || reader.Length * reader.Channels > LongestWhole)
            return new SoundClip(name, reader, OpenStreamed);

        var (channels, rate) = (reader.Channels, reader.Rate);
        var samples = ReadAll(name, reader);
        SampleReader OpenWhole() => new MemoryReader(samples) { Channels = channels, Rate = rate, Length = samples.Length / channels };
        return new SoundClip(name, OpenWhole(), OpenWhole);
    }

    internal SampleReader Open() => _open();

    private static float[] ReadAll(string name, SampleReader reader)
    {
        // The announced length is only a hint: a cut file holds less.
        var samples = new List<float>();
        var part = new float[16384 / reader.Channels * reader.Channels];
        try
        {
            for (int read; samples.Count < LongestWhole && (read = reader.Read(part)) > 0;)
                samples.AddRange(part.AsSpan(0, read));
        }
        catch (Exception e) when (e is not OutOfMemoryException)
        {
            throw Unreadable(name, e);
        }
        return samples.Count > 0 ? [.. samples] : throw Unreadable(name);
    }

    private static SampleReader OpenReader(string name, byte[] bytes)
    {
        SampleReader reader;
        try
        {
            var stream = new MemoryStream(bytes, writable: false);
            reader = bytes.AsSpan(0, Math.Min(4, bytes.Length)) switch
            {
                [(byte)'O', (byte)'g', (byte)'g', (byte)'S'] => OpenVorbis(new VorbisReader(stream, true)),
                [(byte)'R', (byte)'I', (byte)'F', (byte)'F'] => OpenWave(new WaveFileReader(stream)),
                [(byte)'F', (byte)'O', (byte)'R', (byte)'M'] => OpenAiff(new AiffFileReader(stream)),
                [(byte)'I', (byte)'D', (byte)'3', _] when TagLength(bytes) > bytes.Length => throw new EndOfStreamException(),
                _ => OpenMpeg(new MpegFile(stream)),
            };
        }
        catch (Exception e) when (e is not OutOfMemoryException)
        {
            throw Unreadable(name, e);
        }

        if (reader is { Length: > 0, Channels: > 0 and <= 8, Rate: >= 1000 and <= 384000 })
            return reader;
        reader.Dispose();
        throw Unreadable(name);
    }

    private static VorbisSampleReader OpenVorbis(VorbisReader vorbis) =>
        new(vorbis) { Channels = vorbis.Channels, Rate = vorbis.SampleRate, Length = vorbis.TotalSamples };

    /// <summary>Of the tag before an MP3, 7 bits a byte. The reader makes room for all of it.</summary>
    private static int TagLength(byte[] bytes) =>
        bytes.Length < 10 ? 0 : bytes[6] << 21 | bytes[7] << 14 | bytes[8] << 7 | bytes[9];

    private static MpegSampleReader OpenMpeg(MpegFile file) =>
        new(file) { Channels = file.Channels, Rate = file.SampleRate, Length = file.Length / sizeof(float) / file.Channels };

    private static PlainSampleReader OpenWave(WaveFileReader wave) => new(wave, at => wave.Position = at)
    {
        Channels = wave.WaveFormat.Channels, Rate = wave.WaveFormat.SampleRate, Length = wave.Length / wave.WaveFormat.BlockAlign,
    };

    private static PlainSampleReader OpenAiff(AiffFileReader aiff) => new(aiff, at => aiff.Position = at)
    {
        Channels = aiff.WaveFormat.Channels, Rate = aiff.WaveFormat.SampleRate, Length = aiff.Length / aiff.WaveFormat.BlockAlign,
    };

    private static InvalidDataException Unreadable(string name, Exception? cause = null) =>
        new($"Sound \"{name}\" can't be read{(cause is null ? "" : ": " + cause.Message)}", cause);
}
