using Storvane.Host;

namespace Storvane.Bench;

/// <summary>What a second of sound costs: four effects over music and ambience that are decoded while they play.</summary>
internal static class SoundBench
{
    public static void Run()
    {
        var beat = new BuiltInResources(typeof(SoundBench).Assembly).Bytes("drums.mp3")!;
        // Only long clips are streamed.
        byte[] music = [.. Enumerable.Repeat(beat, 30).SelectMany(part => part)];
        var mix = new SoundMix();
        for (var i = 0; i < 6; i++)
        {
            var source = mix.AddSource();
            source.Clip = i < 2 ? SoundClip.FromBytes("music", music, streamed: true) : SoundClip.FromBytes("beat", beat);
            source.Loop = true;
            source.Play();
        }

        var samples = new float[2 * SoundMix.Rate / 50];
        Measure.Milliseconds("1 s of sound: 2 streamed and 4 whole", () =>
        {
            for (var part = 0; part < 50; part++)
                mix.Read(samples);
        });
    }
}
