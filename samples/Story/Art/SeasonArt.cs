using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>The seasons' pictures in the menu, 880×560. They are needed first, so they are small.</summary>
internal static class SeasonArt
{
    /// <summary>The last tram and a letter.</summary>
    public static SKImage First() => Draw(71, s =>
    {
        Put(s, TramArt.Front(TramArt.Driver), 640, 330, 0.62f, 0);
        for (var i = 0; i < 90; i++)
        {
            float x = s.Between(0, 900), y = s.Between(-20, 560), length = s.Between(14, 40);
            s.Line(x, y, x - length * 0.12f, y + length, 1.6f, Palette.Mist.Fade(s.Between(0.15f, 0.5f)));
        }
        Put(s, LetterArt.Held(againstLight: false), 300, 560, 0.6f, -9);
    });

    /// <summary>The big lamp and the cat that sleeps there.</summary>
    public static SKImage Second() => Draw(72, s =>
    {
        for (var i = 0; i < 70; i++)
            s.Oval(s.Between(0, 880), s.Between(0, 420), s.Between(1, 2.4f), s.Between(1, 2.4f),
                Palette.Paper.Fade(s.Between(0.2f, 0.9f)), 0.5f);
        Put(s, LampArt.Glass(), 440, 262, 0.62f, 0);
        Put(s, CatArt.Curled(watching: true), 440, 256, 0.62f, 0);
    });

    private static SKImage Draw(int seed, Action<Sheet> draw)
    {
        using var s = new Sheet(880, 560, seed);
        s.Rect(0, 0, 880, 560, 0, Palette.Night, Palette.Deep, Palette.Slate);
        draw(s);
        return s.Snapshot();
    }

    private static void Put(Sheet s, SKImage picture, float x, float y, float scale, float turn)
    {
        using (picture)
        {
            s.Canvas.Save();
            s.Canvas.Translate(x, y);
            s.Canvas.RotateDegrees(turn);
            s.Canvas.Scale(scale);
            s.Canvas.DrawImage(
                picture, -picture.Width / 2f, -picture.Height / 2f, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            s.Canvas.Restore();
        }
    }
}
