/*
 * Makes test sounds and measures what a mix plays. Wave builds a mono 16-bit WAV file in memory
 * and Clip wraps it as a SoundClip; Hear pulls samples out of a mix, and the remaining methods
 * judge them.
 */
using System.Buffers.Binary;
using Storvane.Host;

namespace Storvane.Tests;

/// <summary>Sine waves to play, as WAV files.</summary>
internal static class Tone
{
    public static SoundClip Clip(
        string name = "tone", double frequency = 441, double seconds = 1, int rate = SoundMix.Rate, bool streamed = false) =>
        SoundClip.FromBytes(name, Wave(frequency, seconds, rate), streamed);

    public static byte[] Wave(double frequency, double seconds, int rate)
    {
        var count = (int)(seconds * rate);
        var file = new byte[44 + (count * 2)];
        "RIFF"u8.CopyTo(file);
        // The RIFF size leaves out its own first 8 bytes: 100 samples make a file of 244 bytes and
        // a size of 236.
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(4), file.Length - 8);
        "WAVEfmt "u8.CopyTo(file.AsSpan(8));
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(16), 16);
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(20), 1);
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(22), 1);
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(24), rate);
        // Bytes per second: one channel with 2 bytes a sample.
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(28), rate * 2);
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(32), 2);
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(34), 16);
        "data"u8.CopyTo(file.AsSpan(36));
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(40), count * 2);
        // The wave starts at zero and peaks at 16384, half of the 16-bit range.
        for (var i = 0; i < count; i++)
            BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(44 + (i * 2)), (short)(16384 * Math.Sin(i * frequency * Math.Tau / rate)));
        return file;
    }

    /// <summary>The next samples of the left channel.</summary>
    public static float[] Hear(this SoundMix mix, double seconds)
    {
        // Rounds before doubling for left and right, so the length is even and the left channel
        // has the even places.
        var both = new float[(int)Math.Round(seconds * SoundMix.Rate) * 2];
        // As a device asks: bit by bit.
        for (var at = 0; at < both.Length; at += 1024)
            mix.Read(both.AsSpan(at, Math.Min(1024, both.Length - at)));
        return [.. both.Where((_, i) => i % 2 == 0)];
    }

    public static float Peak(this IEnumerable<float> samples) => samples.Max(Math.Abs);

    /// <summary>The largest step from one sample to the next: a click is one that the tone itself can't make.</summary>
    public static float SteepestStep(this float[] samples) => samples.Zip(samples.Skip(1), (a, b) => Math.Abs(a - b)).Max();

    /// <summary>How loud one tone is among all that sounds.</summary>
    public static double Amplitude(ReadOnlySpan<float> samples, int frequency)
    {
        // Compares the samples with a sine and a cosine, so the tone's phase doesn't matter. For n
        // samples of 0.5 * sin, the sums are about 0.25 * n and 0, which gives 0.5. Other tones
        // cancel out best over whole turns.
        double sin = 0, cos = 0;
        for (var i = 0; i < samples.Length; i++)
        {
            var turn = Math.Tau * frequency * i / SoundMix.Rate;
            sin += samples[i] * Math.Sin(turn);
            cos += samples[i] * Math.Cos(turn);
        }
        return 2 * Math.Sqrt((sin * sin) + (cos * cos)) / samples.Length;
    }
}
