/*
 * Composes two looping pieces from text. Each method first lays the accompaniment bar by bar from
 * its chord strings, then sets tunes over it at positions counted in beats, and finally gives the
 * whole track its room. The length of a track follows from the number of chords, so the tunes must
 * be kept in step with them by hand.
 */
namespace Storvane.Samples.Story;

/// <summary>The story's two pieces. Chords are written as their notes, one group a bar.</summary>
internal static class Music
{
    /// <summary>A slow waltz that rocks like a tram. In the second verse the tune rests while a music box plays, then varies.</summary>
    public static Track LastTram()
    {
        // At 88 beats a minute a beat lasts 0.68 seconds and a bar of three about 2.05.
        const double beat = 60 / 88.0;
        string[] verse =
        [
            "D3 A3 F#4", "B2 F#3 D4", "G2 D3 B3", "A2 E3 C#4", "D3 A3 F#4", "B2 F#3 D4", "G2 D3 B3", "A2 E3 C#4",
            "G2 D3 B3", "A2 E3 C#4", "F#2 C#3 A3", "B2 F#3 D4", "E2 B2 G3", "A2 E3 C#4", "D3 A3 F#4", "D3 A3 E4",
            "D3 A3 F#4", "B2 F#3 D4", "G2 D3 B3", "A2 E3 C#4", "G2 D3 B3", "F#2 C#3 A3", "E2 B2 G3", "A2 E3 D4"
        ];
        // Two verses of 24 bars make 48 bars or 144 beats, about 98 seconds.
        string[] chords = [.. verse, .. verse];
        var air = (double pitch) => Instruments.Air(pitch, 3 * beat);
        var track = new Track(chords.Length * 3 * beat, loops: true);
        for (var bar = 0; bar < chords.Length; bar++)
        {
            var notes = chords[bar].Split(' ');
            var start = bar * 3 * beat;
            track.Play(start, notes[0], 0.62, -0.25f, Instruments.Felt);
            // The bass falls on the first beat, the upper notes on the other two. The 0.02 beats
            // between them are about 14 milliseconds, so that they don't strike exactly together.
            track.Play(start + beat * 1.02, notes[1], 0.30, -0.6f, Instruments.Felt);
            track.Play(start + beat * 1.04, notes[2], 0.30, 0.6f, Instruments.Felt);
            track.Play(start + beat * 2.03, notes[1], 0.24, -0.6f, Instruments.Felt);
            track.Play(start + beat * 2.05, notes[2], 0.26, 0.6f, Instruments.Felt);
            track.Play(start, notes[2], 0.8, 0.9f, air);
            track.Play(start, notes[1], 0.8, -0.9f, air);
        }
        // A note lasts one beat unless a number follows it, and "-" is a rest. These 24 bars fill
        // the first verse, beats 0 to 72.
        track.Tune(beat, 0, 0.68, Instruments.Felt,
            "| F#5:2 E5 | D5:3 | B4 D5 E5 | E5:2 - | F#5:2 A5 | F#5:2 E5 | D5 B4 D5 | A4:3 " +
            "| B4 D5 G5 | E5:2 C#5 | A4 C#5 E5 | D5:3 | G4 B4 E5 | C#5:2 E5 | D5:3 | -:3 " +
            "| F#5:2 E5 | D5 E5 F#5 | B5:2 A5 | E5:3 | D5 E5 G5 | F#5:2 C#5 | B4:2 D5 | A4:3");
        track.Tune(beat, 24, 0.30, Instruments.Pluck, "- - D6 - - E6 - C#6 - - F#6 - - B5 - - - A5 - D6 - - - -");
        // Beat 72 opens the second verse. These eight bars end at beat 96, where the felt tune
        // returns for the remaining 48 beats.
        track.Tune(beat, 72, 0.75, Instruments.Pluck, "| - - A5 | D6:3 | - - B5 | E6:2 C#6 | - - A5 | F#6:2 D6 | B5:2 D6 | C#6:3");
        track.Tune(beat, 96, 0.68, Instruments.Felt,
            "| B5 G5 D5 | C#5:2 E5 | A5 F#5 C#5 | D5:3 | G5 E5 B4 | C#5:2 E5 | F#5:3 | -:3 " +
            "| F#5:2 E5 | D5:2 F#5 | G5:2 F#5 | E5:3 | B4:2 D5 | A4:3 | G4 B4 E5 | D5:2 E5");
        // The rests count too: 9 beats and one more put the first E6 at beat 130, and the line
        // ends with the track at 144.
        track.Tune(beat, 120, 0.30, Instruments.Pluck, "-:9 - E6 C#6 -:3 - C#6 A5 -:3 - A5 -");
        return track.Room(0.34f, 2.2);
    }

    /// <summary>Plucked notes over a low glow, with much room between them.</summary>
    public static Track Embers()
    {
        // A bar has four beats here, about 3.6 seconds, and twelve bars last about 44.
        const double beat = 60 / 66.0;
        string[] chords =
        [
            "B2 F#3 D4", "G2 D3 B3", "D3 A3 F#4", "A2 E3 C#4", "B2 F#3 D4", "G2 D3 B3",
            "E2 B2 G3", "F#2 C#3 A3", "G2 D3 B3", "D3 A3 F#4", "E2 B2 G3", "A2 E3 C#4"
        ];
        var track = new Track(chords.Length * 4 * beat, loops: true);
        for (var bar = 0; bar < chords.Length; bar++)
        {
            var notes = chords[bar].Split(' ');
            var start = bar * 4 * beat;
            track.Play(start, notes[0], 0.3, 0, Instruments.Felt);
            foreach (var (note, place) in new[] { (notes[0], 0f), (notes[1], -0.7f), (notes[2], 0.7f) })
                track.Play(start, note, 0.75, place, pitch => Instruments.Air(pitch, 4 * beat));
            string[] ripple = [notes[1], notes[2], notes[1], notes[2]];
            // The ripple falls between the beats, at 0.5, 1.5, 2.5 and 3.5, alternating between
            // the sides and a little louder on each second note.
            for (var i = 0; i < 4; i++)
                track.Play(start + (i + 0.5) * beat, ripple[i], 0.26 + 0.06 * (i % 2), i % 2 * 0.8f - 0.4f, Instruments.Pluck);
        }
        // The lengths add up to 48 beats, just the twelve bars.
        track.Tune(beat, 0, 0.52, Instruments.Pluck,
            "F#5:2 D5 E5 B4:4 A4 D5 F#5:2 E5:4 - D5 F#5 B5 A5:2 F#5:2 E5 G5 B5:2 C#5:4 " +
            "B4 D5 B5:2 A5:3 F#5 G5 E5 B4:2 C#5:2 E5:2");
        return track.Room(0.42f, 2.8);
    }
}
