using Storvane.Studio;
using Storvane.Tests;
using Xunit;

namespace Storvane.Samples.Story.Tests;

/// <summary>What would spoil an evening with headphones, but no picture shows.</summary>
public class SoundTests
{
    [Fact]
    public void AnInstrumentKeepsItsPitchToTheEndOfANote()
    {
        Func<double, Func<double, double>>[] instruments =
            [Instruments.Felt, Instruments.Pluck, pitch => Instruments.Air(pitch, Instruments.NoteLength)];
        Assert.All(instruments, instrument =>
        {
            foreach (var part in Track.Render(Instruments.NoteLength, instrument(880)).Chunk(Track.Rate / 4))
            {
                // A tone that is off by 10 cents is nearer to one of these.
                var others = Math.Max(Tone.Amplitude(part, 870), Tone.Amplitude(part, 890));
                Assert.True(Tone.Amplitude(part, 880) >= others);
            }
        });
    }

    [Fact]
    public void ALoopHasNoSeam()
    {
        const int near = Track.Rate / 10;
        var track = new Track(2, loops: true);
        // Rings on past the end, where it is softer than before.
        track.Add(0.5, 2, 0, t => Math.Sin(Math.Tau * 110 * t) * Math.Sin(Math.PI * t / 2));
        var loop = track.Room(0.4f, 2).Left;
        float[] seam = [.. loop[^near..], .. loop[..near]];
        Assert.True(seam.SteepestStep() <= loop[near..^near].SteepestStep());
    }
}
