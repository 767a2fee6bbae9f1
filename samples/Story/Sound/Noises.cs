/*
 * Synthesizes the sounds around the music from sines and filtered noise. The places are looping
 * tracks, built from a bed of Hiss with random or regular events on top. The effects and voices
 * are functions by name that render a new wave at each call through Make, with Ring, Burst, Sweep
 * and Voice as their building blocks. Random numbers come from fixed seeds and are drawn in
 * sequence, so one draw more or less changes everything that follows it in the same sound.
 */
namespace Storvane.Samples.Story;

/// <summary>What is heard around the music: places that loop, and single sounds.</summary>
internal static class Noises
{
    public static Track Rain()
    {
        var track = new Track(12, loops: true);
        var random = new Random(1);
        Hiss(track, random, 0.05, 0.07f);
        Hiss(track, random, 0.32, 0.12f);
        for (var i = 0; i < 900; i++)
        {
            var pitch = 900 + random.NextDouble() * 3800;
            // The cube keeps half of the drops below an eighth of the greatest loudness, so that
            // few stand out.
            var loud = Math.Pow(random.NextDouble(), 3) * 0.13;
            var fall = 90 + random.NextDouble() * 160;
            // The factor in t makes the pitch of a drop rise, by 40 percent at the end of its 0.05
            // seconds. Even the slowest fall, 90, leaves only about 1 percent of the loudness
            // there.
            track.Add(random.NextDouble() * 12, 0.05, Somewhere(random),
                t => Math.Sin(Math.Tau * pitch * t * (1 + t * 4)) * Math.Exp(-t * fall) * loud);
        }
        return track;
    }

    public static Track TramRide()
    {
        // Eight double knocks 1.2 seconds apart fill 9.6 seconds exactly, so the rhythm goes on
        // evenly across the loop. A change to one number needs the others changed too.
        var track = new Track(9.6, loops: true);
        var random = new Random(2);
        Hiss(track, random, 0.012, 0.2f);
        Hiss(track, random, 0.05, 0.05f);
        for (var i = 0; i < 8; i++)
            foreach (var (late, loud) in new[] { (0.0, 0.30), (0.17, 0.22) })
                track.Add(i * 1.2 + late, 0.3, i % 2 * 0.4f - 0.2f,
                    t => (Math.Sin(Math.Tau * 74 * t) * Math.Exp(-t * 26) + 0.9 * Math.Sin(Math.Tau * 440 * t) * Math.Exp(-t * 40)
                        + 0.4 * Math.Sin(Math.Tau * 1175 * t) * Math.Exp(-t * 60)) * loud);
        // Two hums, one on each side, take half the loop each. The squared sine brings both to
        // zero at their ends, so they join without a click.
        for (var i = 0; i < 2; i++)
            track.Add(i * 4.8, 4.8, i - 0.5f, t => Math.Sin(Math.Tau * 61 * t) * 0.05 * Math.Pow(Math.Sin(Math.PI * t / 4.8), 2));
        return track;
    }

    public static Track Kiln()
    {
        var track = new Track(10, loops: true);
        var random = new Random(3);
        Hiss(track, random, 0.018, 0.5f);
        for (var i = 0; i < 150; i++)
        {
            var pitch = 500 + random.NextDouble() * 2600;
            // With the fifth power half of the crackles stay below 0.025, while a rare one comes
            // near 0.8.
            var loud = Math.Pow(random.NextDouble(), 5) * 0.8;
            var fall = 120 + random.NextDouble() * 300;
            track.Add(random.NextDouble() * 10, 0.04, Somewhere(random), t => Math.Sin(Math.Tau * pitch * t) * Math.Exp(-t * fall) * loud);
        }
        return track;
    }

    public static Track Birds()
    {
        const double length = 42;
        var track = new Track(length, loops: true);
        var random = new Random(4);
        Hiss(track, random, 0.03, 0.02f);
        for (var bird = 0; bird < 27; bird++)
        {
            double start = random.NextDouble() * length, pitch = 2300 + random.NextDouble() * 2200, loud = 0.03 + random.NextDouble() * 0.07;
            var place = Somewhere(random);
            // Two to five calls for each bird, all from the same place and at the same basic
            // pitch.
            for (var i = 0; i < 2 + bird % 4; i++)
            {
                // Roughly the ratio of a call's last pitch to its first: with 1.2 it ends at 1 + 8
                // * 0.2 * 0.13, about 1.21 times as high. Below 1 the call falls.
                var bend = 1 + (random.NextDouble() - 0.3) * 0.5;
                // Calls past the end wrap to the beginning: a start at 41.9 puts the second call
                // at 0.07.
                track.Add((start + i * 0.17) % length, 0.13, place,
                    t => Math.Sin(Math.Tau * pitch * (t + (bend - 1) * t * t * 4)) * Math.Pow(Math.Sin(Math.PI * t / 0.13), 2) * loud);
            }
        }
        return track.Room(0.3f, 1.4);
    }

    /// <summary>Single sounds, by name.</summary>
    public static IReadOnlyDictionary<string, Func<byte[]>> Effects { get; } = new Dictionary<string, Func<byte[]>>
    {
        ["bell"] = () => Make(2.6, 0.3f, 0.28f, track =>
        {
            Ring(track, 0);
            Ring(track, 0.24);
        }),
        ["ring"] = () => Make(2.6, 0.3f, 0.33f, track => Ring(track, 0)),
        ["chime"] = () => Make(4, 0.5f, 0.22f, track =>
        {
            string[] notes = ["D6", "A5", "F#6", "B5", "E6", "D7"];
            for (var i = 0; i < notes.Length; i++)
                track.Add(i * 0.13, 2.5, i * 0.3f - 0.75f, Instruments.Pluck(Instruments.Pitch(notes[i])));
        }),
        ["rattle"] = () => Make(0.9, 0.1f, 0.55f, track => Burst(track, 5, 16, 0.8, 260, 1900, 70)),
        ["paper"] = () => Make(0.6, 0.05f, 0.17f, track => Sweep(track, 6, 0.42, 0.55f, 0.5)),
        ["bellows"] = () => Make(1.1, 0.1f, 0.26f, track => Sweep(track, 7, 1, 0.07f, 0.9)),
        ["flame"] = () => Make(1.4, 0.25f, 0.55f, track =>
        {
            Sweep(track, 8, 1.1, 0.05f, 1);
            Burst(track, 9, 22, 0.9, 700, 2600, 220);
        }),
        ["pat"] = () => Make(0.5, 0.05f, 0.4f, track =>
        {
            // Each pat drops from 150 Hz to 78 within its 0.12 seconds, because the pitch heard is
            // the derivative of the phase, 150 - 600 * t.
            foreach (var start in new[] { 0, 0.13, 0.26 })
                track.Add(start, 0.12, 0, t => Math.Sin(Math.Tau * (150 - 300 * t) * t) * Math.Exp(-t * 42));
        })
    };

    /// <summary>What people say without words, by name.</summary>
    public static IReadOnlyDictionary<string, Func<byte[]>> Voices { get; } = new Dictionary<string, Func<byte[]>>
    {
        ["mira-hello"] = () => Make(0.9, 0.12f, 0.18f, track => Voice(track, [(0, 0.24, 262, 300), (0.27, 0.46, 330, 270)], 1.12)),
        ["tomo-hm"] = () => Make(0.8, 0.12f, 0.2f, track => Voice(track, [(0, 0.5, 128, 112)], 0.9))
    };

    /// <param name="peak">Chosen so that all are about as loud: the same peak in a rustle is heard far more than in a knock.</param>
    private static byte[] Make(double seconds, float wet, float peak, Action<Track> fill)
    {
        // These tracks don't loop, so the seconds must cover the last sound and its echo. The
        // second stroke of the bell, for example, ends at 0.24 + 2.2 = 2.44 of 2.6 seconds.
        var track = new Track(seconds, loops: false);
        fill(track);
        return track.Room(wet, 1.2).ToWave(peak);
    }

    private static void Ring(Track track, double start)
    {
        // The ratios are not whole numbers, which makes the tone metallic. Higher partials fade
        // sooner, at 11.1 a second for the highest against 3.2 for the lowest.
        foreach (var (ratio, loud) in new[] { (1.0, 0.5), (2.76, 0.3), (5.4, 0.16), (8.9, 0.07) })
            track.Add(start, 2.2, 0.1f, t => Math.Sin(Math.Tau * 880 * ratio * t) * Math.Exp(-t * (2.2 + ratio)) * loud);
    }

    /// <summary>Steady noise through a low pass; its end is blended into its beginning.</summary>
    private static void Hiss(Track track, Random random, double brightness, float loud)
    {
        const int seam = Track.Rate / 2;
        foreach (var side in new[] { track.Left, track.Right })
        {
            // The extra half second is the noise that would follow the end of the track.
            var noise = new float[side.Length + seam];
            double low = 0, lower = 0;
            for (var i = 0; i < noise.Length; i++)
            {
                // Brightness is the share of the way that the filter moves towards each new random
                // value. Less of it gives a duller and weaker noise, which the division by its
                // root makes up for.
                low += (random.NextDouble() * 2 - 1 - low) * brightness;
                lower += (low - lower) * 0.5;
                noise[i] = (float)(lower / Math.Sqrt(brightness)) * loud;
            }
            for (var i = 0; i < side.Length; i++)
            {
                // The first sample is wholly the one that follows the last, so the loop has no
                // jump. Roots keep the power level during the blend: halfway both parts have 0.71,
                // and the squares add up to 1.
                var back = i < seam ? i / (float)seam : 1;
                side[i] += noise[i] * MathF.Sqrt(back) + (i < seam ? noise[side.Length + i] * MathF.Sqrt(1 - back) : 0);
            }
        }
    }

    private static void Burst(Track track, int seed, int count, double spread, double low, double high, double fall)
    {
        var random = new Random(seed);
        for (var i = 0; i < count; i++)
        {
            double pitch = low + random.NextDouble() * (high - low), loud = 0.2 + random.NextDouble() * 0.5;
            // The exponent crowds the sounds towards the beginning. With a spread of 0.8 the
            // latest starts at 0.56 seconds, but half of them start before 0.19.
            track.Add(Math.Pow(random.NextDouble(), 1.6) * spread * 0.7, 0.12, Somewhere(random),
                t => Math.Sin(Math.Tau * pitch * t) * Math.Exp(-t * fall) * loud);
        }
    }

    private static void Sweep(Track track, int seed, double length, float brightness, double loud)
    {
        var random = new Random(seed);
        // The filter's state lives between calls, so the function relies on being called once for
        // each sample, in order.
        double low = 0;
        track.Add(0, length, 0, t =>
        {
            // The swell is greatest at about 37 percent of the length. It also opens the filter,
            // up to 1.4 times the brightness, so the noise grows brighter as it grows louder.
            var swell = Math.Sin(Math.PI * Math.Pow(t / length, 0.7));
            low += (random.NextDouble() * 2 - 1 - low) * brightness * (0.4 + swell);
            return low * swell * loud;
        });
    }

    /// <summary>A hummed syllable or two: a soft buzz through the resonances of a nearly closed mouth.</summary>
    private static void Voice(Track track, (double Start, double Length, double From, double To)[] notes, double mouth)
    {
        foreach (var (start, length, from, to) in notes)
        {
            double phase = 0;
            track.Add(start, length, 0, t =>
            {
                var pitch = from + (to - from) * t / length + 3 * Math.Sin(Math.Tau * 5.2 * t);
                // The pitch glides and trembles, so the phase has to be summed sample by sample.
                // Multiplying the current pitch by t would bend it wrongly.
                phase += pitch / Track.Rate;
                double sum = 0;
                // Partials stop below 3600 Hz: at a pitch of 300 there are eleven.
                for (var n = 1; n * pitch < 3600; n++)
                    sum += Math.Sin(Math.Tau * n * phase) / n * Resonance(n * pitch, mouth);
                return sum * Math.Pow(Math.Sin(Math.PI * t / length), 0.6) * 0.4;
            });
        }
    }

    private static double Resonance(double pitch, double mouth)
    {
        // Gives the full loudness at the centre and half of it one width away. A mouth of 1.12
        // moves the lowest resonance from 300 to 336 Hz, one of 0.9 to 270.
        double Peak(double centre, double width, double loud) => loud / (1 + Math.Pow((pitch - centre * mouth) / width, 2));
        return Peak(300, 90, 1) + Peak(870, 130, 0.35) + Peak(2240, 200, 0.12);
    }

    /// <summary>
    /// From -0.8 to 0.8, so nothing sits wholly on one side.
    /// </summary>
    private static float Somewhere(Random random) => random.NextSingle() * 1.6f - 0.8f;
}
