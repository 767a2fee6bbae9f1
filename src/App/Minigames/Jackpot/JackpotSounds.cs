/*
 * Builds the jackpot game's music and effects note by note on a Track, then turns the mix into a
 * SoundClip. Music renders as soon as it is called, whereas Effects holds functions, each of which
 * renders its clip only when it is called. Effect wraps the shared steps around a fill action, and
 * Ring, Knock and Coins put the single sounds on the track. The clip names have to agree with the
 * strings that are played elsewhere, such as charge001 and chest001 in Treasure.
 */
using Storvane.Host;
using Storvane.Studio;
using static Storvane.Studio.Instruments;

namespace Storvane.App;

/// <summary>What the jackpot sounds like: wood, small bells and coins, over a waltz of a music box.</summary>
internal static class JackpotSounds
{
    public static SoundClip Music()
    {
        const double beat = 0.62;
        string[] chords =
        [
            "G2 D3 B3", "E2 B2 G3", "C3 G3 E4", "D3 A3 F#4", "G2 D3 B3", "E2 B2 G3", "A2 E3 C4", "D3 A3 F#4",
            "C3 G3 E4", "D3 A3 F#4", "B2 F#3 D4", "E2 B2 G3", "C3 G3 E4", "A2 E3 C4", "D3 A3 F#4", "G2 D3 B3",
        ];
        // 16 bars of 3 beats at 0.62 s make a loop of 29.76 s. A chord more or less changes that
        // length, and the melody below has to change by three beats with it.
        var track = new Track(chords.Length * 3 * beat, loops: true);
        for (var bar = 0; bar < chords.Length; bar++)
        {
            var notes = chords[bar].Split(' ');
            track.Play(bar * 3 * beat, notes[0], 0.5, -0.2f, Felt);
            // The second and third notes come 0.02 and 0.03 of a beat late, about 12 and 19 ms, so
            // the waltz doesn't sound mechanical.
            track.Play((bar * 3 + 1.02) * beat, notes[1], 0.2, 0, Felt);
            track.Play((bar * 3 + 2.03) * beat, notes[2], 0.2, 0.2f, Felt);
            track.Play(bar * 3 * beat, notes[2], 0.6, 0.3f, pitch => Air(pitch, 3 * beat));
        }
        // With a bare note as one beat and ":2" as two, each of the two strings adds up to 24
        // beats, together the 48 of the 16 bars.
        track.Tune(beat, 0, 0.6, Pluck,
            "B5:2 D6 B5:2 G5 A5 G5 E5 F#5:2 A5 B5:2 D6 G6:2 E6 E6 D6 C6 A5:3 " +
            "G5 C6 E6 D6:2 A5 D6 B5 F#5 G5:3 E5 G5 C6 B5 A5 E5 F#5 A5 C6 B5:2 -");
        return SoundClip.FromBytes("jackpot", track.Room(0.35f, 2).ToWave(0.32f), streamed: true);
    }

    /// <summary>What makes each effect, in the order in which they are first wanted.</summary>
    public static IReadOnlyList<Func<SoundClip>> Effects { get; } =
    [
        // A round begins: the spring is wound.
        Effect("click003", 1.4, 0.3f, track =>
        {
            // Six clicks, 55 ms apart, climb from 420 to 645 and end at 0.275 s, before the heavy
            // knock at 0.4 s.
            for (var i = 0; i < 6; i++)
                Knock(track, i * 0.055, 420 + i * 45, 0.35);
            Knock(track, 0.4, 160, 1);
            Ring(track, 0.4, "G5", 0.5);
            Ring(track, 0.5, "D6", 0.5);
        }),
        // A reel is told to stop.
        Effect("click001", 0.4, 0.3f, track => Knock(track, 0, 330, 0.8)),
        // A reel has settled.
        Effect("click002", 1.2, 0.3f, track =>
        {
            Knock(track, 0, 190, 1);
            Ring(track, 0.01, "D5", 0.5);
        }),
        Effect("charge001", 4.5, 0.4f, track =>
        {
            string[] scale = ["G4", "A4", "B4", "D5", "E5", "G5", "A5", "B5", "D6", "E6", "G6", "A6", "B6", "D7"];
            // The square root crowds the notes towards the end: the second comes 0.78 s after the
            // first, the last only 0.11 s after the one before it, at 2.79 s. That is just before
            // Treasure lands the chest at 3 s. The 14 is the length of the scale and has to follow
            // it.
            for (var i = 0; i < scale.Length; i++)
                Ring(track, 2.9 * Math.Sqrt(i / 14.0), scale[i], 0.2 + 0.03 * i);
            track.Add(0, 4.4, 0, Air(Pitch("G4"), 4.4));
            track.Add(0, 4.4, 0, Air(Pitch("D5"), 4.4));
        }, peak: 0.25f),
        // The chest lands on the counter.
        Effect("win001", 3, 0.45f, track =>
        {
            // Knock fades at a rate of 14 + pitch / 12, so this low one, at about 21, rings much
            // longer than the 330 of click001, at 41.5.
            Knock(track, 0, 85, 2.4);
            string[] chord = ["G4", "D5", "G5", "B5", "D6", "G6"];
            for (var i = 0; i < chord.Length; i++)
                Ring(track, 0.05 + i * 0.07, chord[i], 0.7);
        }, peak: 0.35f),
        Effect("coins001", 4, 0.25f, track => Coins(track, 70, 3.4)),
        // The lid springs open.
        Effect("chest001", 3, 0.4f, track =>
        {
            Knock(track, 0, 120, 1.6);
            Knock(track, 0.09, 95, 2);
            Coins(track, 34, 1.2);
            for (var i = 0; i < 8; i++)
                Ring(track, 0.12 + i * 0.05, i % 2 == 0 ? "B6" : "D7", 0.25);
        }),
        Effect("win003", 4.5, 0.5f, track => track.Tune(0.17, 0, 0.7, Pluck, "D6 G6 B6 D7:2 B6 D7:2 G6"), peak: 0.2f),
    ];

    /// <summary>
    /// A call renders the clip anew, as nothing is kept here. The fill has to come first, because
    /// the room and the peak level apply to the finished mix.
    /// </summary>
    private static Func<SoundClip> Effect(string name, double seconds, float wet, Action<Track> fill, float peak = 0.42f) => () =>
    {
        var track = new Track(seconds, loops: false);
        fill(track);
        return SoundClip.FromBytes(name, track.Room(wet, 1.3).ToWave(peak));
    };

    private static void Ring(Track track, double start, string note, double loud) => track.Play(start, note, loud, 0.1f, Pluck);

    /// <summary>Wood on wood: a short tone that falls a little.</summary>
    private static void Knock(Track track, double start, double pitch, double loud) => track.Add(start, 0.35, 0, t =>
        (Math.Sin(Math.Tau * pitch * (t - t * t)) + 0.4 * Math.Sin(Math.Tau * pitch * 2.7 * t) * Math.Exp(-t * 60))
        * Math.Exp(-t * (14 + pitch / 12)) * Attack(t, 0.001) * loud * 0.3);

    /// <summary>Coins that fall on one another, thickest at first.</summary>
    private static void Coins(Track track, int count, double spread)
    {
        // The count is also the seed, so a given count yields the same shower each time. Changing
        // the order of the random calls below changes the sound.
        var random = new Random(count);
        for (var i = 0; i < count; i++)
        {
            double pitch = 2600 + random.NextDouble() * 2400, loud = 0.03 + 0.1 * random.NextDouble();
            // The power of 1.3 pulls the starts forward: a draw of 0.5 becomes 0.41, so half of
            // the coins fall in the first 41% of the spread. The last may start just before the
            // spread ends and lasts 0.3 s, so the clip must be longer than both together, as 4 s
            // is for 3.4 + 0.3.
            track.Add(Math.Pow(random.NextDouble(), 1.3) * spread, 0.3, random.NextSingle() * 1.6f - 0.8f, t =>
                (Math.Sin(Math.Tau * pitch * t) * Math.Exp(-t * 26) + 0.6 * Math.Sin(Math.Tau * pitch * 1.52 * t) * Math.Exp(-t * 40)
                    + 0.3 * Math.Sin(Math.Tau * pitch * 2.41 * t) * Math.Exp(-t * 70)) * loud);
        }
    }
}
