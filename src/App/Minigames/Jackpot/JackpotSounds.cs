using Storvane.Host;
using Storvane.Studio;

namespace Storvane.App;

/// <summary>What the jackpot sounds like.</summary>
internal static class JackpotSounds
{
    public static SoundClip Music()
    {
        var track = new Track(8, loops: true);
        track.Tune(.5, 0, .5, Instruments.Pluck, "D5 F#5 A5 D6 A5 F#5 D5 A4 G4 B4 D5 G5 D5 B4 A4 C#5");
        return SoundClip.FromBytes("jackpot", track.ToWave(.3f));
    }

    public static IReadOnlyDictionary<string, SoundClip> Effects()
    {
        var track = new Track(.3, loops: false);
        track.Add(0, .3, 0, Instruments.Pluck(Instruments.Pitch("D6")));
        return new Dictionary<string, SoundClip> { ["click001"] = SoundClip.FromBytes("click001", track.ToWave(.4f)) };
    }
}
