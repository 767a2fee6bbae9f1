using NAudio.Wave;
using NLayer;
using NVorbis;

namespace Storvane.Host;

/// <summary>A piece of sound to play: decoded whole when it is short, or left as it is and decoded while it plays.</summary>
public sealed class SoundClip
{
    /// <summary>Seconds. Shorter clips are decoded whole even when asked to be streamed: the Ogg reader can't loop them well.</summary>
    private const int ShortestStreamed = 10;

    /// <summary>Samples. A longer clip is streamed even when asked for whole: a small file can hold hours of silence.</summary>
    private const int LongestWhole = 60 * 48000 * 2;

    private readonly Func<SampleReader> _open;

    private SoundClip(string name, SampleReader first, long length, Func<SampleReader> open)
    {
        Name = name;
        Length = length;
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
    public static SoundClip FromBytes(string name, byte[] bytes, bool streamed = false) =>
        Load(name, () => new MemoryStream(bytes, writable: false), streamed);

    /// <summary>The same for a file, of which only the part that plays is in memory.</summary>
    public static SoundClip FromFile(string name, string path) => Load(name, () => OpenFile(path), streamed: true);

    /// <summary>Opens the clip at its first sample. If its file can't be read any more, that is logged and the clip is silent.</summary>
    internal SampleReader Open()
    {
        try
        {
            return _open();
        }
        catch (Exception e)
        {
            Log.Warn($"The sound \"{Name}\" can't be played", e);
            return new MemoryReader([]) { Channels = Channels, Rate = Rate };
        }
    }

    private static SoundClip Load(string name, Func<Stream> open, bool streamed)
    {
        long? measured = null;
        SampleReader OpenStreamed() => OpenReader(open(), measured);

        try
        {
            using var reader = OpenReader(open(), length: null);
            var (channels, rate, length) = (reader.Channels, reader.Rate, reader.MeasureLength());
            measured = length;
            if (length <= 0)
                throw new InvalidDataException("it is empty");
            if (streamed && length > ShortestStreamed * rate || length * channels > LongestWhole)
                return new SoundClip(name, reader, length, OpenStreamed);

            var samples = ReadAll(reader, length * channels);
            return new SoundClip(name, reader, samples.Length / channels,
                () => new MemoryReader(samples) { Channels = channels, Rate = rate });
        }
        catch (Exception e) when (e is not OutOfMemoryException)
        {
            throw new InvalidDataException($"Sound \"{name}\" can't be read: {e.Message}", e);
        }
    }

    /// <summary>The file is read a few seconds of sound at a time, and may be renamed or replaced while it plays.</summary>
    private static FileStream OpenFile(string path) =>
        new(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete, bufferSize: 65536);

    /// <param name="announced">The expected number of samples; a file that was cut off holds less.</param>
    private static float[] ReadAll(SampleReader reader, long announced)
    {
        var samples = new List<float>((int)Math.Min(announced, LongestWhole));
        var part = new float[16384 / reader.Channels * reader.Channels];
        for (int read; samples.Count < LongestWhole && (read = reader.Read(part)) > 0;)
            samples.AddRange(part.AsSpan(0, read));
        return samples.Count > 0 ? [.. samples] : throw new InvalidDataException("it is empty");
    }

    /// <param name="length">What has been measured before; null when the stream is opened for the first time.</param>
    private static SampleReader OpenReader(Stream stream, long? length)
    {
        try
        {
            var head = new byte[10];
            stream.ReadAtLeast(head, head.Length, throwOnEndOfStream: false);
            stream.Position = 0;
            SampleReader reader = head.AsSpan(0, 4) switch
            {
                [(byte)'O', (byte)'g', (byte)'g', (byte)'S'] => OpenVorbis(stream, length),
                [(byte)'R', (byte)'I', (byte)'F', (byte)'F'] => OpenPlain(new WaveFileReader(stream), stream),
                [(byte)'F', (byte)'O', (byte)'R', (byte)'M'] => OpenPlain(new AiffFileReader(stream), stream),
                [(byte)'I', (byte)'D', (byte)'3', _] when TagLength(head) > stream.Length => throw new EndOfStreamException(),
                _ => LibMpg123.IsInstalled ? Mpg123Reader.Open(stream) : OpenMpeg(stream),
            };
            if (reader is { Channels: > 0 and <= 8, Rate: >= 1000 and <= 384000 })
                return reader;
            reader.Dispose();
            throw new InvalidDataException($"it has {reader.Channels} channels of {reader.Rate} samples a second");
        }
        catch
        {
            stream.Dispose();
            throw;
        }
    }

    /// <summary>
    /// The length of the tag before an MP3, stored as 7 bits a byte. Decoders allocate that much, so it must not exceed the file.
    /// </summary>
    private static int TagLength(byte[] head) => head[6] << 21 | head[7] << 14 | head[8] << 7 | head[9];

    private static VorbisSampleReader OpenVorbis(Stream stream, long? length)
    {
        if (length is null)
        {
            var file = new byte[stream.Length];
            stream.ReadExactly(file);
            VorbisFile.Check(file);
            VorbisFile.CheckHeaders(VorbisFile.OpenFirstStream(stream));
            stream.Position = 0;
        }
        var vorbis = new StreamDecoder(VorbisFile.OpenFirstStream(stream));
        return new(vorbis, length ?? vorbis.TotalSamples) { Channels = vorbis.Channels, Rate = vorbis.SampleRate, Source = stream };
    }

    private static ManagedMpegReader OpenMpeg(Stream stream)
    {
        var file = new MpegFile(stream);
        return new(file) { Channels = file.Channels, Rate = file.SampleRate, Source = stream };
    }

    private static PlainSampleReader OpenPlain(WaveStream file, Stream stream) =>
        new(file) { Channels = file.WaveFormat.Channels, Rate = file.WaveFormat.SampleRate, Source = stream };
}
