using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>The hill: the path up in the last of the dark, and the top in the first of the light.</summary>
internal static class HillArt
{
    /// <summary>Where the glass of the big lamp is, seen from the climb.</summary>
    public static readonly SKPoint LampOnTop = new(806, 506);

    /// <summary>Where the sun comes out of the sea, seen from the top.</summary>
    private static readonly SKPoint LowSun = new(420, 1010);

    private static readonly SKColor Bark = SKColor.Parse("#4B3540"), Moonlight = SKColor.Parse("#A3B2D0");

    /// <param name="stars">Whether the sky is clear; otherwise there are rain clouds.</param>
    public static SKImage ClimbFar(bool stars) => Backdrop.Draw(41, s =>
    {
        s.Cover(Palette.Night.To(SKColors.Black, 0.2f), Palette.Night, Palette.Deep, Palette.Slate, Palette.Slate.To(Palette.Rose, 0.35f));
        for (var i = 0; stars && i < 150; i++)
            s.Oval(s.Between(Backdrop.Left, Backdrop.Right), s.Between(Backdrop.Top, 900),
                s.Between(1, 2.6f), s.Between(1, 2.6f), Palette.Paper.Fade(s.Between(0.2f, 0.95f)), 0.6f);
        for (var i = 0; !stars && i < 14; i++)
            s.Oval(s.Between(Backdrop.Left, Backdrop.Right), s.Between(Backdrop.Top, 640), s.Between(240, 480), s.Between(40, 90),
                Palette.Deep.To(Palette.Mist, 0.2f).Fade(0.32f), 46);
        for (var i = 0; i < 5; i++)
            s.Oval(s.Between(0, 1080), 700 + i * 60, s.Between(240, 480), 26, Palette.Mist.Fade(0.16f), 26);
        using var far = Shapes.Land(Backdrop.Right, Backdrop.Bottom, new(-200, 1010),
            new(180, 930), new(520, 990), new(860, 900), new(1300, 980));
        s.Fill(far, 0, Palette.Deep.To(Palette.Slate, 0.7f), Palette.Deep.To(Palette.Slate, 0.3f), Palette.Deep);
    });

    /// <param name="festive">Whether lamps and people are on the path; otherwise the only light is the workshop's window.</param>
    public static SKImage ClimbMiddle(bool festive) => Backdrop.Draw(42, s =>
    {
        using var hill = Shapes.Land(Backdrop.Right, Backdrop.Bottom, new(-260, 1450), new(60, 1330),
            new(380, 1050), new(640, 720), new(840, 600), new(1060, 640), new(1400, 900));
        s.Fill(hill, 0, Palette.Deep.To(Palette.Slate, 0.5f), Palette.Deep, Palette.Night, Palette.Night);

        var grass = Palette.Leaf.To(Palette.Night, 0.62f).Fade(0.8f);
        for (var i = 0; i < 500; i++)
        {
            var near = s.Random.NextSingle();
            float x = s.Between(Backdrop.Left, Backdrop.Right), y = 640 + near * 1500, size = 3 + near * 16;
            if (hill.Contains(x, y - size * 2))
                s.Line(x, y, x + s.Between(-0.5f, 0.5f) * size, y - size * 1.6f, 1 + near * 2.5f, grass);
        }

        // Steps wind up, the far ones first.
        const int steps = 76;
        for (var i = steps - 1; i >= -9; i--)
        {
            var k = i / (float)steps;
            var (at, height, width) = (Path(k), Path(k).Y - Path(k + 1f / steps).Y, StepWidth(k));
            var stone = Palette.Mist.To(Palette.Slate, 0.45f + 0.45f * k).To(Palette.Night, s.Between(0.12f, 0.24f));
            var (left, edge) = (at.X - width / 2, at.Y - height * 0.5f);
            s.Rect(left, at.Y - height, width, height + 1, 0, stone, stone.To(Palette.Night, 0.3f), Palette.Night.To(stone, 0.28f));
            s.Line(left, edge, left + width, edge, height * 0.07f, stone.To(Palette.Paper, 0.4f));
            foreach (var side in new[] { -1, 1 })
                s.Rect(at.X + side * width * 0.53f - width * 0.04f, at.Y - height * 1.35f, width * 0.08f, height * 1.5f, 1,
                    stone.To(Palette.Night, 0.25f), Palette.Night);
        }
        for (var i = 1; festive && i < 12; i++)
        {
            var k = i / 12f;
            StoneLight(s, Path(k) + new SKPoint((i % 2 == 0 ? -1 : 1) * StepWidth(k) * 0.72f, 0), 96 * (1 - k) + 14);
        }
        Workshop(s, Path(0.45f));
        if (festive)
        {
            Walker(s, Path(0.87f), 98, FromBehind.ReaderClimbing);
            Walker(s, Path(0.78f), 114, FromBehind.TomoClimbing);
            Walker(s, Path(0.69f), 132, FromBehind.MiraClimbing);
        }
        Tree(s, 930, 690, 190, 3, Palette.Rose.To(Palette.Deep, 0.62f));
        Tree(s, 720, 720, 110, 5, Palette.Rose.To(Palette.Deep, 0.7f));
        LampArt.Silhouette(s, LampOnTop, 130);
    });

    /// <summary>Halfway up, where the steps pass a wall with a view of the sea. The cat has sat there, and the friends stop, too.</summary>
    public static SKImage Lookout() => Backdrop.Draw(46, s =>
    {
        const float horizon = 780;
        var moon = new SKPoint(470, 470);
        s.Cover(Palette.Night, Palette.Deep, Palette.Slate, Palette.Slate, Palette.Night);
        for (var i = 0; i < 120; i++)
            s.Oval(s.Between(Backdrop.Left, Backdrop.Right), s.Between(Backdrop.Top, 640), 1.6f, 1.6f,
                Palette.Paper.Fade(s.Between(0.2f, 0.9f)), 0.5f);
        for (var i = 0; i < 9; i++)
            s.Oval(s.Between(-100, 1180), s.Between(380, 740), s.Between(140, 360), s.Between(10, 24), Palette.Mist.Fade(0.22f), 16);
        s.Glow(moon.X, moon.Y, 520, Palette.Paper, 0.6f);
        s.Oval(moon.X, moon.Y, 62, 62, Palette.Paper);
        s.Oval(moon.X - 18, moon.Y + 8, 15, 12, Palette.Mist.Fade(0.35f), 4);

        s.Rect(Backdrop.Left, horizon, Backdrop.Width, 500, 0, Palette.Slate.To(Palette.Mist, 0.35f), Palette.Deep, Palette.Night);
        for (var i = 0; i < 150; i++)
        {
            var down = MathF.Pow(s.Random.NextSingle(), 1.5f);
            s.Rect(moon.X + s.Between(-1, 1) * (26 + down * 260), horizon + 4 + down * 380, 14 + down * 90, 2 + down * 5,
                Palette.Paper.Fade(s.Between(0.1f, 0.75f)), 2);
        }
        using (var cape = Shapes.Land(380, horizon + 14, new(-200, 690), new(0, 700), new(180, 752), new(380, horizon + 10)))
            s.Fill(cape, Palette.Night.To(Palette.Deep, 0.5f));
        for (var i = 0; i < 46; i++)
        {
            var x = -150 + 500 * s.Random.NextSingle();
            s.Glow(x, horizon + 6 - (350 - x) * s.Between(0, 0.16f), s.Between(9, 22), Palette.Cream, 0.9f);
        }

        using (var hill = Shapes.Land(Backdrop.Right, 1200, new(640, 1150), new(760, 960), new(880, 720), new(1000, 590), new(1240, 520)))
            s.Fill(hill, 0, Palette.Leaf.To(Palette.Night, 0.6f), Palette.Night);
        s.Glow(1000, 420, 420, Palette.Amber, 0.9f);
        LampArt.Silhouette(s, new(1000, 420), 180);
        s.Glow(1000, 420, 80, Palette.Cream, 1);

        // The wall, its top white in the moonlight, and the steps that go on beside it.
        var stone = Palette.Slate.To(Palette.Leaf, 0.25f);
        s.Rect(Backdrop.Left, 1150, Backdrop.Width, 1100, 0, stone.To(Palette.Night, 0.35f), Palette.Night);
        for (var row = 0; row < 5; row++)
            for (var x = Backdrop.Left + row % 2 * 70; x < Backdrop.Right; x += 140)
                s.Rect(x + 3, 1200 + row * 74, 132, 66, 12, stone.To(Palette.Night, s.Between(0.1f, 0.3f)), stone.To(Palette.Night, 0.55f));
        s.Rect(Backdrop.Left, 1126, Backdrop.Width, 74, 10, Palette.Mist.To(Palette.Paper, 0.35f), Palette.Mist.To(stone, 0.35f));
        for (var i = 11; i >= 0; i--)
        {
            var (left, y) = (744 + i * 22f, 1424 - i * 64f);
            s.Rect(left, y, 700, 900, 4, stone.To(Palette.Night, 0.3f), Palette.Night.To(stone, 0.2f));
            s.Rect(left - 10, y - 8, 700, 34, 6, Palette.Mist.To(Palette.Paper, 0.25f - i * 0.015f), Palette.Mist.To(stone, 0.4f));
        }

        for (var i = 0; i < 12; i++)
            CatArt.Print(s, 840 + i * 24 + i % 2 * 60, 1436 - i * 64, 10.5f - i * 0.35f, Palette.Ink, 0.6f);
        foreach (var x in new[] { 640f, 690, 60, 120, 366, 408 })
            CatArt.Print(s, x, 1162, 9.5f, Palette.Ink, 0.6f);

        foreach (var (x, friend) in new (float, Action<Sheet>)[] { (214, FromBehind.MiraOnDuty), (548, FromBehind.TomoAtWork) })
        {
            s.Oval(x, 1646, 120, 16, Palette.Night.Fade(0.7f), 10);
            FromBehind.Draw(s, new(x, 1650), 916, Moonlight, friend);
        }
    });

    /// <summary>The way up, from 0 at its foot to 1 at the top.</summary>
    private static SKPoint Path(float k) => new(
        540 + 300 * MathF.Sin(k * 8.2f) * (1 - k * 0.82f) + 300 * k,
        1900 - 1240 * MathF.Pow(Math.Max(0, k), 0.82f) - 2600 * Math.Min(0, k));

    private static float StepWidth(float k) => 300 * MathF.Pow(1 - k, 1.4f) + 12;

    /// <summary>A little stone house with a light in it, beside the way.</summary>
    private static void StoneLight(Sheet s, SKPoint foot, float height)
    {
        SKPoint At(float right, float up) => new(foot.X + height * right, foot.Y - height * up);
        var stone = Palette.Slate.To(Palette.Night, 0.45f);
        s.Glow(At(0, 0.4f).X, At(0, 0.4f).Y, height * 3.6f, Palette.Amber, 0.8f);
        s.Rect(At(-0.13f, 0.5f).X, At(0, 0.5f).Y, height * 0.26f, height * 0.52f, 2, stone, Palette.Night);
        s.Rect(At(-0.24f, 0.82f).X, At(0, 0.82f).Y, height * 0.48f, height * 0.34f, height * 0.04f, Palette.Cream, Palette.Amber);
        using var roof = Shapes.Curve(true, At(-0.42f, 0.78f), At(0, 1.12f), At(0.42f, 0.78f), At(0, 0.84f));
        s.Fill(roof, 0, stone.To(Palette.Mist, 0.25f), stone);
        s.Glow(At(0, 0.66f).X, At(0, 0.66f).Y, height * 0.9f, Palette.Cream, 0.9f);
    }

    /// <summary>The lantern mender's house: whoever passes sees its light from far away.</summary>
    private static void Workshop(Sheet s, SKPoint door)
    {
        var wall = SKColor.Parse("#4A3340").To(Palette.Night, 0.35f);
        float x = door.X + 24, y = door.Y - 150;
        s.Glow(x + 120, y + 90, 520, Palette.Amber, 0.9f);
        s.Rect(x, y, 250, 152, 0, wall.To(Palette.Amber, 0.2f), wall);
        for (var i = 1; i < 7; i++)
            s.Line(x + i * 36, y, x + i * 36, y + 152, 2, Palette.Night.Fade(0.5f));
        s.Rect(x + 202, y - 130, 30, 90, Palette.Night.To(wall, 0.6f));
        for (var i = 0; i < 7; i++)
            s.Oval(x + 218 + i * i * 3, y - 148 - i * 28, 12 + i * 7, 11 + i * 5, Palette.Mist.Fade(0.26f - i * 0.03f), 7);
        using (var roof = Shapes.Polygon(new(x - 34, y + 10), new(x + 34, y - 84), new(x + 216, y - 84), new(x + 284, y + 10)))
            s.Fill(roof, 0, Palette.Slate.To(Palette.Night, 0.4f), Palette.Night);
        foreach (var (left, top, width, height) in new[] { (22f, 46f, 52f, 106f), (104, 44, 56, 56), (176, 44, 56, 56) })
        {
            s.Rect(x + left, y + top, width, height, 3, Palette.Cream.To(SKColors.White, 0.3f), Palette.Cream, Palette.Amber);
            s.Line(x + left + width / 2, y + top, x + left + width / 2, y + top + height, 4, wall);
            s.Line(x + left, y + top + height * 0.45f, x + left + width, y + top + height * 0.45f, 3, wall);
            s.Glow(x + left + width / 2, y + top + height / 2, 110, Palette.Amber, 0.8f);
        }
        s.Glow(x + 30, y + 170, 200, Palette.Amber, 0.9f, 0.35f);
    }

    /// <param name="sunIsUp">Whether all is gold. The sun that rises is a picture of its own.</param>
    public static SKImage TopFar(bool sunIsUp) => Backdrop.Draw(43, s =>
    {
        var above = sunIsUp ? Palette.Rose.To(Palette.Amber, 0.35f) : Palette.Mist;
        s.Rect(Backdrop.Left, Backdrop.Top, Backdrop.Width, 1330 - Backdrop.Top, 0, above.To(Palette.Slate, 0.3f), above,
            Palette.Petal.To(above, 0.3f), Palette.Petal, Palette.Cream);
        for (var i = 0; i < 16; i++)
            s.Oval(s.Between(-100, 1200), s.Between(120, 860), s.Between(140, 420), s.Between(12, 38),
                (i % 2 == 0 ? Palette.Paper : Palette.Rose).Fade(0.34f), 22);
        if (!sunIsUp)
            DrawSun(s, LowSun);
        s.Glow(LowSun.X, LowSun.Y, 760, Palette.Amber.To(Palette.Cream, 0.4f), 0.9f);

        const float sea = 1040;
        s.Rect(Backdrop.Left, sea, Backdrop.Width, 500, 0, Palette.Cream.To(Palette.Mist, 0.3f),
            Palette.Mist.To(above, 0.6f), Palette.Mist.To(Palette.Slate, 0.5f).To(above, 0.3f));
        for (var i = 0; i < 120; i++)
        {
            var down = MathF.Pow(s.Random.NextSingle(), 1.5f);
            var spread = 40 + down * 560;
            s.Rect(LowSun.X + s.Between(-1, 1) * spread, sea + 4 + down * 300,
                20 + down * 110, 2 + down * 5, Palette.Paper.Fade(s.Between(0.15f, 0.7f)), 2);
        }
        using var cape = Shapes.Land(Backdrop.Right, 1130, new(640, 1062), new(820, 1010), new(1000, 972), new(1280, 930));
        using var below = Shapes.Box(600, 900, 900, 144);
        s.Canvas.Save();
        s.Canvas.ClipPath(below, SKClipOperation.Intersect, true);
        s.Fill(cape, Palette.Mist.To(Palette.Slate, 0.45f));
        s.Canvas.Restore();
    });

    /// <summary>The rising sun, 400×400.</summary>
    public static SKImage Sun()
    {
        using var s = new Sheet(400, 400);
        DrawSun(s, new(200, 200));
        s.Glow(200, 200, 200, Palette.Cream, 0.9f);
        return s.Snapshot();
    }

    private static void DrawSun(Sheet s, SKPoint middle) => s.Oval(middle.X, middle.Y, 74, 74, SKColors.White.To(Palette.Cream, 0.4f));

    /// <summary>The golden sea below the sun, 420×180, which hides what hasn't risen yet.</summary>
    public static SKImage SeaBelowSun()
    {
        using var all = TopFar(sunIsUp: true);
        return all.Subset(SKRectI.Create((int)LowSun.X - 210 + Backdrop.MarginX, 1040 + Backdrop.MarginY, 420, 180));
    }

    public static SKImage TopMiddle() => Backdrop.Draw(44, s =>
    {
        // The town below, half in mist.
        using var slope = Shapes.Land(Backdrop.Right, Backdrop.Bottom, new(-260, 1160),
            new(200, 1212), new(620, 1216), new(1000, 1180), new(1400, 1110));
        s.Fill(slope, 0, Palette.Leaf.To(Palette.Mist, 0.55f), Palette.Leaf.To(Palette.Mist, 0.2f), Palette.Leaf);
        for (var i = 0; i < 60; i++)
        {
            float x = s.Between(-120, 780), y = 1236 + MathF.Pow(s.Random.NextSingle(), 1.5f) * 120, size = 16 + (y - 1230) * 0.18f;
            var wall = Palette.Paper.To(Palette.Rose, s.Between(0, 0.5f)).To(Palette.Mist, 0.35f);
            s.Rect(x, y, size * 1.3f, size, wall);
            using var roof = Shapes.Polygon(new(x - 4, y), new(x + size * 0.65f, y - size * 0.7f), new(x + size * 1.3f + 4, y));
            s.Fill(roof, Palette.Ember.To(Palette.Mist, 0.45f));
        }
        s.Haze(1180, 1420, Palette.Paper, 0.6f);

        // The tram's way up from the town.
        foreach (var shift in new[] { 0f, 1 })
        {
            using var rail = Taper.Line(t => 2 + 5 * t, new(700, 1262), new(610, 1290), new(640, 1330), new(560 - shift * 4, 1372),
                new(500 + shift * 26, 1440), new(470 + shift * 60, 1560));
            s.Fill(rail, Palette.Slate.To(Palette.Paper, 0.25f));
        }
    });

    public static SKImage TopNear() => Backdrop.Draw(45, s =>
    {
        using var grass = Shapes.Land(Backdrop.Right, Backdrop.Bottom, new(-260, 1470),
            new(160, 1520), new(560, 1490), new(960, 1390), new(1400, 1330));
        s.Fill(grass, 0, Palette.Leaf.To(Palette.Cream, 0.38f), Palette.Leaf, Palette.Leaf.To(Palette.Deep, 0.55f), Palette.Deep);
        LampArt.Post(s);
        for (var i = 0; i < 420; i++)
        {
            var x = s.Between(Backdrop.Left, Backdrop.Right);
            var y = 1500 + MathF.Pow(s.Random.NextSingle(), 1.3f) * 640;
            var height = 14 + (y - 1480) * 0.07f;
            s.Line(x, y, x + s.Between(-9, 9), y - height, 2 + height * 0.05f,
                Palette.Leaf.To(i % 4 == 0 ? Palette.Cream : Palette.Deep, s.Between(0.1f, 0.5f)).Fade(0.7f));
        }
        for (var i = 0; i < 220; i++)
            s.Oval(s.Between(Backdrop.Left, Backdrop.Right), 1510 + MathF.Pow(s.Random.NextSingle(), 1.4f) * 640,
                s.Between(4, 10), s.Between(2, 5), Palette.Petal.Fade(s.Between(0.4f, 0.95f)));
        Tree(s, 1060, 1420, 900, 7, Palette.Petal);
    });

    /// <summary>The top at night, in the light of the big lamp; far below, the harbour.</summary>
    public static SKImage TopNight() => Backdrop.Draw(47, s =>
    {
        for (var i = 0; i < 90; i++)
        {
            var at = new SKPoint(540 + s.Between(-1, 1) * s.Between(60, 620), 1080 + MathF.Pow(s.Random.NextSingle(), 1.6f) * 150);
            s.Glow(at.X, at.Y, s.Between(8, 26), i % 6 == 0 ? Palette.Ember : Palette.Cream, 0.8f);
        }
        Tree(s, -110, 1420, 1000, 3, Palette.Rose.To(Palette.Deep, 0.6f));
        Tree(s, 1240, 1400, 960, 7, Palette.Rose.To(Palette.Deep, 0.62f));
        using var grass = Shapes.Land(Backdrop.Right, Backdrop.Bottom, new(-260, 1330), new(120, 1290), new(540, 1250), new(960, 1290),
            new(1400, 1360));
        s.Fill(grass, 0, Palette.Leaf.To(Palette.Deep, 0.45f), Palette.Leaf.To(Palette.Night, 0.75f), Palette.Night);
        new Form(s, 1).Inside(grass, () => s.Glow(540, 1330, 620, Palette.Amber, 0.55f, 0.3f));
        for (var i = 0; i < 500; i++)
        {
            var (x, down) = (s.Between(Backdrop.Left, Backdrop.Right), MathF.Pow(s.Random.NextSingle(), 1.3f));
            var lit = Math.Max(0, 1 - Math.Abs(x - 540) / 560 - down * 0.6f);
            var y = 1275 + MathF.Abs(x - 540) * 0.1f + down * 560;
            s.Line(x, y, x + s.Between(-9, 9), y - 16 - down * 34, 2 + down * 2,
                Palette.Leaf.To(Palette.Night, 0.55f).To(Palette.Cream, lit * 0.55f).Fade(0.8f));
        }
        for (var i = 0; i < 130; i++)
            s.Oval(s.Between(Backdrop.Left, Backdrop.Right), 1290 + s.Random.NextSingle() * 400, s.Between(4, 9), s.Between(2, 5),
                Palette.Petal.To(Palette.Slate, 0.3f).Fade(s.Between(0.3f, 0.9f)));
    });

    /// <summary>A cherry tree: a leaning trunk under clouds of blossom.</summary>
    private static void Tree(Sheet s, float x, float foot, float height, int seed, SKColor blossom)
    {
        var random = new Random(seed);
        var bark = Bark.To(blossom, 0.10f);
        SKPoint At(float right, float up) => new(x + height * right, foot - height * up);
        using var trunk = Shapes.Curve(true, At(-0.055f, 0), At(-0.04f, 0.34f), At(-0.13f, 0.62f), At(-0.10f, 0.64f),
            At(0.015f, 0.40f), At(0.10f, 0.66f), At(0.13f, 0.64f), At(0.05f, 0.34f), At(0.07f, 0));
        s.Fill(trunk, 0, bark.To(SKColors.Black, 0.15f), bark, bark.To(SKColors.Black, 0.25f));
        foreach (var (shade, count, spread) in new[] { (0.34f, 34, 1f), (0.14f, 46, 0.94f), (-0.3f, 40, 0.82f), (-0.62f, 26, 0.6f) })
            for (var i = 0; i < count; i++)
            {
                var turn = random.NextSingle() * MathF.Tau;
                var away = MathF.Sqrt(random.NextSingle()) * spread;
                var color = shade > 0 ? blossom.To(Palette.Rose.To(Bark, 0.25f), shade * 1.6f) : blossom.To(SKColors.White, -shade);
                var size = height * (0.045f + random.NextSingle() * 0.06f) * (shade < -0.5f ? 0.6f : 1);
                var across = MathF.Cos(turn) * away * height * 0.52f;
                var down = MathF.Sin(turn) * away * height * 0.29f;
                var y = foot - height * 0.84f + down + shade * height * 0.10f;
                s.Oval(x + across, y, size * 1.25f, size, color.Fade(0.92f), height * 0.004f);
            }

        // Single blossoms break the outline and catch the light.
        for (var i = 0; i < height * 0.9f; i++)
        {
            var turn = random.NextSingle() * MathF.Tau;
            var away = 0.55f + random.NextSingle() * 0.62f;
            var size = height * (0.006f + random.NextSingle() * 0.010f);
            var high = MathF.Sin(turn) * away;
            s.Oval(x + MathF.Cos(turn) * away * height * 0.55f, foot - height * 0.84f + high * height * 0.33f, size * 1.3f, size,
                blossom.To(high < 0 ? SKColors.White : Palette.Rose, random.NextSingle() * 0.7f).Fade(0.9f));
        }
    }

    /// <summary>Somebody who climbs with a lantern on a pole, seen from behind in its light.</summary>
    private static void Walker(Sheet s, SKPoint feet, float height, Action<Sheet> person)
    {
        var moon = feet + new SKPoint(0.27f, -0.85f).Times(height);
        s.Glow(moon.X - height * 0.1f, moon.Y + height * 0.5f, height * 1.4f, Palette.Amber, 0.85f);
        FromBehind.Draw(s, feet, height, Palette.Paper.To(Palette.Slate, 0.15f), person);
        s.Lantern(moon.X, moon.Y, height * 0.26f, Palette.Paper, 1, hangs: false);
    }
}
