using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>The story's pictures, sounds and films: the name of each file, and the code that makes it.</summary>
internal static class Assets
{
    private static readonly Dictionary<string, Func<SKImage>> Pictures = new()
    {
        ["street-far.jpg"] = StreetArt.Far,
        ["street-middle.png"] = StreetArt.Middle,
        ["street-near.png"] = StreetArt.Near,
        ["tram.png"] = TramArt.Front,
        ["inside.png"] = TramArt.Inside,
        ["straps.png"] = TramArt.Straps,
        ["letter.png"] = () => PropArt.Letter(againstLight: false),
        ["letter-light.png"] = () => PropArt.Letter(againstLight: true),

        ["workshop-far.jpg"] = WorkshopArt.Far,
        ["workshop-middle.png"] = WorkshopArt.Middle,
        ["workshop-near.png"] = WorkshopArt.Near,
        ["workshop-heat.png"] = WorkshopArt.Heat,
        ["lantern.png"] = () => LanternArt.Single(lit: false),
        ["lantern-lit.png"] = () => LanternArt.Single(lit: true),
        ["spark.png"] = PropArt.Spark,
        ["festival.png"] = PropArt.Poster,
        ["mask.png"] = PropArt.Mask,

        ["climb-far.jpg"] = HillArt.ClimbFar,
        ["climb-middle.png"] = () => HillArt.ClimbMiddle(festive: true),
        ["slope-middle.png"] = () => HillArt.ClimbMiddle(festive: false),
        ["hill-far.jpg"] = HillArt.TopFar,
        ["hill-middle.png"] = HillArt.TopMiddle,
        ["hill-near.png"] = HillArt.TopNear,
        ["clouds.png"] = PropArt.Clouds,
        ["mist.png"] = PropArt.Mist,
        ["page.jpg"] = PropArt.Page,
        ["petal.png"] = PropArt.Petal,
        ["rising-far.png"] = () => LanternArt.Rising(3, 60, 16, 60),
        ["rising-near.png"] = () => LanternArt.Rising(4, 40, 60, 170),

        ["glow.png"] = PropArt.Glow
    };

    public static IReadOnlyDictionary<string, Func<byte[]>> All { get; } = new Dictionary<string, Func<byte[]>>(
    [
        new("music/last-tram.wav", () => Music.LastTram().ToWave(.5f)),
        new("music/embers.wav", () => Music.Embers().ToWave(.5f)),
        new("ambience/rain.wav", () => Noises.Rain().ToWave(.22f)),
        new("ambience/tram-ride.wav", () => Noises.TramRide().ToWave(.3f)),
        new("ambience/kiln.wav", () => Noises.Kiln().ToWave(.25f)),
        new("ambience/birds.wav", () => Noises.Birds().ToWave(.25f)),
        .. Noises.Effects.Select(sound => Maker($"sounds/{sound.Key}.wav", () => sound.Value().ToWave(.45f))),
        .. Noises.Voices.Select(voice => Maker($"voices/{voice.Key}.wav", () => voice.Value().ToWave(.45f))),
        new("films/window.avi", Clips.RainWindow),
        new("films/flame.avi", Clips.Flame),
        .. Pictures.Select(picture => Maker($"pictures/{picture.Key}", () => Encode(picture.Value, picture.Key)))
    ]);

    private static KeyValuePair<string, Func<byte[]>> Maker(string name, Func<byte[]> make) => new(name, make);

    private static byte[] Encode(Func<SKImage> draw, string name)
    {
        var (format, quality) = name.EndsWith(".jpg", StringComparison.Ordinal)
            ? (SKEncodedImageFormat.Jpeg, 93)
            : (SKEncodedImageFormat.Png, 100);
        using var picture = draw();
        using var data = picture.Encode(format, quality);
        return data.ToArray();
    }
}
