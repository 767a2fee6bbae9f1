namespace Storvane.Studio;

/// <summary>What music is played on. Each turns a pitch in hertz into a function from seconds to the level of the sound.</summary>
public static class Instruments
{
    /// <summary>Seconds that a note may ring.</summary>
    public const double NoteLength = 4.5;

    /// <summary>A piano with felt between hammers and strings: round, close, quickly losing its brightness.</summary>
    public static Func<double, double> Felt(double pitch)
    {
        const double inaudible = 9;
        var partials = Enumerable.Range(1, 7)
            .Select(n => (
                Turn: Math.Tau * pitch * n * Math.Sqrt(1 + 0.0004 * n * n),
                Loud: Math.Pow(n, -1.9),
                Fall: 0.9 + 0.75 * n + pitch / 900))
            .ToArray();
        return t =>
        {
            double sum = 0;
            foreach (var (turn, loud, fall) in partials)
                if (t * fall < inaudible)
                    sum += Math.Sin(turn * t) * loud * Math.Exp(-t * fall);
            var thump = t < 0.15 ? Math.Sin(Math.Tau * 92 * t) * Math.Exp(-t * 60) * 0.25 : 0;
            return (sum + thump) * Attack(t, 0.007) * 0.34;
        };
    }

    /// <summary>A plucked tongue of metal, like a small music box.</summary>
    public static Func<double, double> Pluck(double pitch) => t =>
        (Math.Sin(Math.Tau * pitch * t + 1.1 * Math.Exp(-t * 9) * Math.Sin(Math.Tau * pitch * 3.01 * t)) * Math.Exp(-t * 3.1)
         + 0.18 * Math.Sin(Math.Tau * pitch * 5.4 * t) * Math.Exp(-t * 16)) * Attack(t, 0.002) * 0.25;

    /// <summary>A soft background sound that slowly swells and fades over some seconds, such as those of a bar.</summary>
    public static Func<double, double> Air(double pitch, double length) => t =>
    {
        var swell = Math.Pow(Math.Sin(Math.PI * Math.Min(1, t / length)), 1.4);
        var sway = 0.0016 * Math.Sin(Math.Tau * 4.3 * t) / (Math.Tau * 4.3);
        var voices = Math.Sin(Math.Tau * pitch * (t + sway))
            + 0.4 * Math.Sin(Math.Tau * pitch * 1.003 * t)
            + 0.25 * Math.Sin(Math.Tau * pitch * 2.001 * t);
        return voices * swell * 0.055;
    };

    public static double Attack(double t, double length) => t < length ? t / length : 1;

    /// <summary>Hertz of a note such as <c>F#4</c>.</summary>
    public static double Pitch(string note)
    {
        var semitone = "C D EF G A B".IndexOf(note[0]) + (note[1] == '#' ? 1 : 0);
        return 440 * Math.Pow(2, (semitone - 9 + 12 * (note[^1] - '4')) / 12.0);
    }
}
