using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>The story's two films. Every motion in them repeats a whole number of times, so that they loop without a jump.</summary>
internal static class Clips
{
    private const int FramesPerSecond = 30;
    private const int Width = 540, Height = 960;

    /// <summary>What passes the tram's window at night: lamps glide by, rain runs down the pane. Five seconds.</summary>
    public static byte[] RainWindow()
    {
        const int count = 5 * FramesPerSecond;
        using var sky = Sky();
        using var town = Town();
        using var lamps = Lamps();
        using var pane = Pane();
        var random = new Random(5);
        var rain = Enumerable.Range(0, 70).Select(_ => new Streak(random)).ToArray();
        var runners = Enumerable.Range(0, 17).Select(i => new Runner(i, random)).ToArray();

        return MotionFile.Write(Width, Height, FramesPerSecond, count, index =>
        {
            var t = (float)index / count;
            using var sheet = new Sheet(Width, Height);
            sheet.Canvas.DrawImage(sky, 0, 0, SKSamplingOptions.Default);
            Glide(sheet, town, t);
            Glide(sheet, lamps, t);
            foreach (var streak in rain)
                streak.Draw(sheet, t);
            foreach (var runner in runners)
                runner.Draw(sheet, t);
            sheet.Canvas.DrawImage(pane, 0, 0, SKSamplingOptions.Default);
            return sheet.Snapshot();
        });
    }

    /// <summary>The same window while the tram stands; the rain is missing.</summary>
    public static SKImage StillWindow()
    {
        using var sheet = new Sheet(Width, Height);
        foreach (var draw in new[] { Sky, Town, Lamps, Pane })
        {
            using var part = draw();
            sheet.Canvas.DrawImage(part, 0, 0, SKSamplingOptions.Default);
        }
        return sheet.Snapshot();
    }

    /// <summary>A lantern's flame, two seconds: colours in the left half, opacity in the right half.</summary>
    public static byte[] Flame()
    {
        const int width = 320, height = 480, count = 2 * FramesPerSecond;
        return MotionFile.Write(2 * width, height, FramesPerSecond, count, index =>
        {
            var t = (float)index / count;
            using var sheet = new Sheet(2 * width, height);
            sheet.Rect(0, 0, width, height, Palette.Ember);
            sheet.Rect(width, 0, width, height, SKColors.Black);

            var flicker = 1 + 0.06f * Wave(3 * t) + 0.04f * Wave(7 * t + 0.3f);
            sheet.Oval(width * 1.5f, 300, 105 * flicker, 150 * flicker, SKColors.White.Fade(0.3f), 34);
            (float Size, SKColor Color, float Seen, float Blur)[] tongues =
                [(1, Palette.Ember, 0.85f, 7), (0.78f, Palette.Amber, 1, 5), (0.5f, Palette.Cream, 1, 4), (0.26f, Palette.Paper, 1, 3)];
            foreach (var (size, color, seen, blur) in tongues)
            {
                using var shape = Tongue(width / 2, 410, size, t);
                sheet.Fill(shape, color, blur);
                sheet.Canvas.Save();
                sheet.Canvas.Translate(width, 0);
                sheet.Fill(shape, SKColors.White.Fade(seen), blur);
                sheet.Canvas.Restore();
            }
            return sheet.Snapshot();
        });
    }

    private static float Wave(float turns) => MathF.Sin(turns * MathF.Tau);

    /// <summary>A flame that sways the more the higher up, in waves that rise.</summary>
    private static SKPath Tongue(float x, float bottom, float size, float t)
    {
        const int steps = 9;
        var left = new SKPoint[steps];
        var right = new SKPoint[steps];
        for (var i = 0; i < steps; i++)
        {
            var up = i / (steps - 1f);
            var sway = size * up * (26 * up * Wave(2 * t - 0.7f * up) + 9 * Wave(5 * t - 1.6f * up));
            var half = 74 * size * MathF.Sin(MathF.PI * MathF.Pow(0.06f + 0.94f * up, 0.62f)) * (1 - 0.35f * up);
            var y = bottom - 330 * size * (1 + 0.05f * Wave(3 * t)) * up;
            left[i] = new(x + sway - half, y);
            right[steps - 1 - i] = new(x + sway + half, y);
        }
        return Shapes.Curve(true, [.. left, .. right[1..]]);
    }

    /// <summary>Moves a strip by one period during the film. Whole pixels are drawn fastest.</summary>
    private static void Glide(Sheet sheet, SKImage strip, float t) =>
        sheet.Canvas.DrawImage(strip, MathF.Round(-t * (strip.Width - Width)), 0, SKSamplingOptions.Default);

    /// <summary>Draws a strip that is one window longer than its period, so that its end looks like its start.</summary>
    private static SKImage Strip(int period, int seed, Action<Sheet, Action<float, Action<float>>> draw)
    {
        using var sheet = new Sheet(period + Width, Height, seed);
        draw(sheet, (x, at) =>
        {
            for (var place = x - period; place < period + 2 * Width; place += period)
                at(place);
        });
        return sheet.Snapshot();
    }

    private static SKImage Sky()
    {
        using var sheet = new Sheet(Width, Height);
        sheet.Rect(0, 0, Width, Height, 0, Palette.Night.To(Palette.Ink, 0.5f),
            Palette.Night, Palette.Deep, Palette.Slate, Palette.Deep);
        return sheet.Snapshot();
    }

    private static SKImage Town() => Strip(Width, 11, (sheet, repeat) =>
    {
        for (var i = 0; i < 13; i++)
        {
            var (width, top) = (sheet.Between(50, 110), sheet.Between(300, 420));
            var windows = Enumerable.Range(0, 5)
                .Select(_ => (X: sheet.Between(8, width - 14), Y: sheet.Between(14, 120), Lit: sheet.Between(0.2f, 0.7f)))
                .ToArray();
            var tone = Palette.Night.To(Palette.Deep, sheet.Between(0.2f, 0.9f));
            repeat(i * Width / 13f, x =>
            {
                sheet.Rect(x, top, width, Height, tone, 6, 5);
                foreach (var window in windows)
                    sheet.Rect(x + window.X, top + window.Y, 9, 13, Palette.Amber.Fade(window.Lit), 2, 2.5f);
            });
        }
    });

    private static SKImage Lamps() => Strip(3 * Width, 23, (sheet, repeat) =>
    {
        SKColor[] colors = [Palette.Amber, Palette.Cream, Palette.Amber, Palette.Ember, Palette.Mist, Palette.Rose];
        for (var i = 0; i < 34; i++)
        {
            var color = colors[i % colors.Length];
            var (y, radius, light) = (sheet.Between(210, 620), sheet.Between(14, 46), sheet.Between(0.16f, 0.42f));
            repeat(sheet.Between(0, 3 * Width), x =>
            {
                sheet.Oval(x, y, radius, radius, color.Fade(light), 1.5f);
                sheet.Glow(x, y, radius * 2.4f, color, light * 0.7f);
            });
        }
        foreach (var post in new[] { 200f, 1010f })
        {
            repeat(post, x =>
            {
                sheet.Glow(x, 250, 260, Palette.Amber, 0.55f);
                sheet.Oval(x, 250, 38, 38, Palette.Cream.Fade(0.8f), 3);
                sheet.Rect(x - 6, 288, 12, Height, Palette.Ink.Fade(0.55f), 5, 6);
            });
        }
    });

    /// <summary>Drops that stay where they are.</summary>
    private static SKImage Pane()
    {
        using var sheet = new Sheet(Width, Height, 31);
        for (var i = 0; i < 360; i++)
            Drop(sheet, sheet.Between(0, Width), sheet.Between(0, Height), 1.4f + 6 * MathF.Pow(sheet.Random.NextSingle(), 4));
        return sheet.Snapshot();
    }

    /// <summary>A drop shows the world upside down: bright below, dark above, with a highlight where the light comes in.</summary>
    private static void Drop(Sheet sheet, float x, float y, float size)
    {
        using var shape = Shapes.Oval(x, y, size, size * 1.2f);
        sheet.Fill(shape, 0, Palette.Night.Fade(0.55f), Palette.Slate.Fade(0.35f), Palette.Cream.Fade(0.75f));
        sheet.Oval(x - size * 0.3f, y - size * 0.45f, size * 0.22f, size * 0.22f, SKColors.White.Fade(0.75f));
    }

    /// <summary>Rain in the dark outside.</summary>
    private sealed class Streak(Random random)
    {
        private readonly float _x = random.NextSingle() * (Width + 200);
        private readonly float _phase = random.NextSingle();
        private readonly float _length = 30 + 50 * random.NextSingle();
        private readonly int _falls = random.Next(6, 10);

        public void Draw(Sheet sheet, float t)
        {
            var y = (t * _falls + _phase) % 1 * (Height + 200) - 100;
            var x = _x - 0.18f * y;
            sheet.Line(x, y, x - 0.18f * _length, y + _length, 1.4f, Palette.Mist.Fade(0.16f));
        }
    }

    /// <summary>A heavy drop that runs down the pane, in fits and starts, and leaves a wet trail.</summary>
    private sealed class Runner(int index, Random random)
    {
        private readonly float _x = 15 + index * (Width - 30) / 16f;
        private readonly float _phase = random.NextSingle();
        private readonly float _size = 4.5f + 3.5f * random.NextSingle();
        private readonly int _runs = random.Next(1, 3);

        public void Draw(Sheet sheet, float t)
        {
            var way = (t * _runs + _phase) % 1;
            var y = (way + 0.045f * Wave(3 * way)) * (Height + 320) - 20;
            var trail = Enumerable.Range(0, 12).Select(i => new SKPoint(Sideways(y - i * 24), y - i * 24)).ToArray();
            for (var i = 1; i < trail.Length; i++)
            {
                var (above, below) = (trail[i - 1], trail[i]);
                sheet.Line(above.X, above.Y, below.X, below.Y, _size * (1.1f - i * 0.07f), Palette.Mist.Fade(0.2f * (1 - i / 12f)));
            }
            Drop(sheet, trail[0].X, y, _size);
        }

        private float Sideways(float y) => _x + 7 * MathF.Sin(y * 0.013f + _phase * 9) + 3 * MathF.Sin(y * 0.041f + _phase * 5);
    }
}
