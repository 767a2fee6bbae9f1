using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>
/// What the driver would see: the street comes closer, house by house, and the rain with it. Five seconds that end as they begin.
/// Places are given in half widths of the street: to the right, up from the eye, and ahead.
/// </summary>
internal static class RideFilm
{
    private const int Width = 700, Height = 650, FramesPerSecond = 30, Seconds = 5;
    private const int Passed = 4, Seen = 11;
    private const float Near = 0.3f, Ground = -0.5f, Zoom = 300;

    private static readonly SKPoint Vanish = new(360, 310);

    public static byte[] Make()
    {
        const int count = Seconds * FramesPerSecond;
        using var still = Still();
        var random = new Random(9);
        var rain = Enumerable.Range(0, 90).Select(_ => (Turn: random.NextSingle() * MathF.Tau, Phase: random.NextSingle())).ToArray();
        return MotionFile.Write(Width, Height, FramesPerSecond, count, index =>
        {
            var t = (float)index / count;
            using var sheet = new Sheet(Width, Height);
            DrawStreet(sheet, still, t);
            foreach (var (turn, phase) in rain)
            {
                var away = 60 + 440 * MathF.Pow((3 * t + phase) % 1, 2);
                var way = new SKPoint(MathF.Cos(turn), MathF.Sin(turn));
                var (from, to) = (Vanish + way.Times(away), Vanish + way.Times(away * 1.1f));
                sheet.Line(from.X, from.Y, to.X, to.Y, 0.8f + away / 300, Palette.Mist.Fade(0.3f));
            }
            return sheet.Snapshot();
        });
    }

    /// <summary>The same street while the tram stands; the rain is missing.</summary>
    public static SKImage Standing()
    {
        using var still = Still();
        using var sheet = new Sheet(Width, Height);
        DrawStreet(sheet, still, 0);
        return sheet.Snapshot();
    }

    private static void DrawStreet(Sheet sheet, SKImage still, float t)
    {
        sheet.Canvas.DrawImage(still, 0, 0, SKSamplingOptions.Default);
        // The house that leaves at the end looks like the one that was there at the beginning.
        for (var house = Seen + Passed; house >= 0; house--)
            DrawHouses(sheet, house % Passed, house - Passed * t);
    }

    private static SKPoint At(float right, float up, float ahead) => Vanish + new SKPoint(right, -up).Times(Zoom / ahead);

    private static SKImage Still()
    {
        using var sheet = new Sheet(Width, Height);
        sheet.Rect(0, 0, Width, Height, 0, Palette.Night, Palette.Deep, Palette.Slate, Palette.Deep, Palette.Night);
        using var road = Shapes.Polygon(Vanish, At(1.1f, Ground, Near), At(-1.1f, Ground, Near));
        sheet.Fill(road, 0, Palette.Slate.To(Palette.Amber, 0.3f), Palette.Deep, Palette.Night);
        foreach (var side in new[] { -1, 1 })
        {
            using var rail = Shapes.Polygon(Vanish, At(side * 0.25f, Ground, Near), At(side * 0.27f, Ground, Near));
            sheet.Fill(rail, 0, Palette.Cream, Palette.Mist);
        }
        sheet.Glow(Vanish.X, Vanish.Y, 260, Palette.Amber, 0.35f, 0.6f);
        return sheet.Snapshot();
    }

    /// <summary>A house on each side of the street, with a lamp before one of them.</summary>
    private static void DrawHouses(Sheet sheet, int number, float ahead)
    {
        if (ahead + 0.9f <= Near)
            return;
        var haze = Math.Clamp(ahead / Seen, 0, 1);
        var seen = Math.Clamp((Seen - ahead) / 3, 0, 1);
        foreach (var side in new[] { -1, 1 })
        {
            var random = new Random(number * 2 + side);
            var height = 1.9f + random.NextSingle();
            var wall = Palette.Night.To(Palette.Slate, 0.15f + 0.6f * haze).To(Palette.Ember, 0.08f * random.NextSingle());
            Side(0, 0.94f, Ground, height, wall);
            for (var row = 0; row < 4; row++)
            {
                for (var column = 0; column < 3; column++)
                {
                    var warm = Palette.Amber.To(Palette.Cream, random.NextSingle());
                    if (random.NextSingle() < 0.55f)
                        Side(0.1f + column * 0.28f, 0.26f + column * 0.28f, row * 0.52f - 0.1f, row * 0.52f + 0.2f, warm);
                }
            }

            void Side(float from, float to, float low, float high, SKColor color)
            {
                var (near, far) = (Math.Max(ahead + from, Near), ahead + to);
                if (far <= near)
                    return;
                using var shape = Shapes.Polygon(At(side * 1.1f, low, near), At(side * 1.1f, high, near), At(side * 1.1f, high, far),
                    At(side * 1.1f, low, far));
                sheet.Fill(shape, color.Fade(seen));
            }
        }
        if (ahead <= Near)
            return;
        var lamp = number % 2 == 0 ? 0.92f : -0.92f;
        var (foot, top) = (At(lamp, Ground, ahead), At(lamp, 0.75f, ahead));
        sheet.Line(foot.X, foot.Y, top.X, top.Y, 9 / ahead, Palette.Ink.Fade(seen));
        sheet.Glow(top.X, top.Y, 190 / ahead, Palette.Amber, 0.9f * seen);
        sheet.Oval(top.X, top.Y, 13 / ahead, 16 / ahead, Palette.Cream.Fade(seen), 2 / ahead);
        sheet.Oval(foot.X * 0.7f + Vanish.X * 0.3f, foot.Y + 12 / ahead, 12 / ahead, 60 / ahead, Palette.Amber.Fade(0.3f * seen),
            8 / ahead);
    }
}
