namespace Storvane.Studio;

/// <summary>A stereo recording being made. What rings past the end of a loop goes on at its beginning, so that it has no seam.</summary>
public sealed class Track(double seconds, bool loops)
{
    public const int Rate = 44100;

    public float[] Left { get; } = new float[(int)(seconds * Rate)];
    public float[] Right { get; } = new float[(int)(seconds * Rate)];
    public bool Loops { get; } = loops;
    public int Length => Left.Length;

    /// <summary>The same note sounds the same each time, so it is made once.</summary>
    internal Dictionary<(string Note, string Instrument), float[]> Notes { get; } = [];

    /// <summary>Adds a sound of some length; <paramref name="place"/> runs from -1 (left) to 1 (right).</summary>
    public void Add(double start, double length, float place, Func<double, double> sound) => Add(start, Render(length, sound), place);

    public void Add(double start, float[] samples, float place, float loud = 1)
    {
        var (left, right) = (MathF.Sqrt((1 - place) / 2) * loud, MathF.Sqrt((1 + place) / 2) * loud);
        var at = (int)(start * Rate);
        foreach (var sample in samples)
        {
            if (at >= Length)
            {
                if (!Loops)
                    return;
                at -= Length;
            }
            Left[at] += sample * left;
            Right[at++] += sample * right;
        }
    }

    public static float[] Render(double length, Func<double, double> sound)
    {
        var samples = new float[(int)(length * Rate)];
        for (var i = 0; i < samples.Length; i++)
            samples[i] = (float)sound(i / (double)Rate);
        return samples;
    }

    /// <summary>
    /// Adds the echo of a room: comb filters of different lengths for left and right, in which high tones fade first. Each ear also hears
    /// the other side's; otherwise a note would seem to come from the side whose lengths suit it.
    /// </summary>
    public Track Room(float wet, double decay)
    {
        const float across = 0.35f;
        var left = Reverberate(Left, [0.0260, 0.0299, 0.0327, 0.0412], wet, decay);
        var right = Reverberate(Right, [0.0251, 0.0292, 0.0347, 0.0390], wet, decay);
        for (var i = 0; i < Length; i++)
        {
            Left[i] += left[i] + (right[i] - left[i]) * across;
            Right[i] += right[i] + (left[i] - right[i]) * across;
        }
        return this;
    }

    /// <summary>Brings the loudest moment to a level and writes 16-bit samples.</summary>
    public byte[] ToWave(float peak = 0.7f)
    {
        var loudest = Left.Concat(Right).Max(MathF.Abs);
        var gain = loudest > 0 ? peak / loudest * short.MaxValue : 0;
        using var stream = new MemoryStream();
        using var file = new BinaryWriter(stream);
        var bytes = Length * 4;
        file.Write("RIFF"u8);
        file.Write(36 + bytes);
        file.Write("WAVEfmt "u8);
        file.Write(16);
        file.Write((short)1);
        file.Write((short)2);
        file.Write(Rate);
        file.Write(Rate * 4);
        file.Write((short)4);
        file.Write((short)16);
        file.Write("data"u8);
        file.Write(bytes);
        for (var i = 0; i < Length; i++)
        {
            file.Write((short)(Left[i] * gain));
            file.Write((short)(Right[i] * gain));
        }
        return stream.ToArray();
    }

    private float[] Reverberate(float[] dry, double[] delays, float wet, double decay)
    {
        var room = new float[dry.Length];
        var loud = wet / delays.Length;
        foreach (var delay in delays)
        {
            var ring = new float[(int)(delay * Rate)];
            var feedback = (float)Math.Pow(0.001, delay / decay);
            float damped = 0;
            var at = 0;
            // A loop is played twice: the second time the room is already ringing from its end.
            for (var pass = Loops ? 0 : 1; pass < 2; pass++)
                for (var i = 0; i < dry.Length; i++)
                {
                    ref var kept = ref ring[at++ % ring.Length];
                    damped += (kept - damped) * 0.45f;
                    if (pass == 1)
                        room[i] += kept * loud;
                    kept = dry[i] + damped * feedback;
                }
        }
        return room;
    }
}
