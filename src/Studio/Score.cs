using System.Collections.Concurrent;
using System.Globalization;

namespace Storvane.Studio;

/// <summary>Plays written notes into a track.</summary>
public static class Score
{
    /// <summary>
    /// A tune is written as notes with their beats, "| F#5:2 E5 | D5 -", a dash for a rest. What follows a bar line is a little louder.
    /// </summary>
    public static void Tune(
        this Track track, double beat, int from, double loud, Func<double, Func<double, double>> instrument, string notes)
    {
        double at = from, stress = 1;
        foreach (var word in notes.Split(' '))
        {
            if (word == "|")
            {
                stress = 1.25;
                continue;
            }
            var parts = word.Split(':');
            if (parts[0] != "-")
                track.Play(at * beat, parts[0], loud * stress, 0.15f, instrument);
            at += parts.Length > 1 ? double.Parse(parts[1], CultureInfo.InvariantCulture) : 1;
            stress = 1;
        }
    }

    public static void Play(
        this Track track, double start, string note, double loud, float place, Func<double, Func<double, double>> instrument)
    {
        var key = (note, instrument.Method.Name);
        if (!track.Notes.TryGetValue(key, out var samples))
            samples = track.Notes[key] = Render(instrument(Instruments.Pitch(note)));
        track.Add(start, samples, place, (float)loud);
    }

    /// <summary>No sample of a note depends on the one before, so all processors can work on it.</summary>
    private static float[] Render(Func<double, double> sound)
    {
        var samples = new float[(int)(Instruments.NoteLength * Track.Rate)];
        Parallel.ForEach(Partitioner.Create(0, samples.Length), part =>
        {
            for (var i = part.Item1; i < part.Item2; i++)
                samples[i] = (float)sound(i / (double)Track.Rate);
        });
        return samples;
    }
}
