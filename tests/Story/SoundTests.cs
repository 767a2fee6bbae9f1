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
}
