using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>The hill: the path up in the last of the dark, and the top in the first of the light.</summary>
internal static class HillArt
{
    private static readonly SKColor Bark = SKColor.Parse("#4B3540");

    public static SKImage ClimbFar() => Backdrop.Draw(41, s =>
    {
        s.Cover(Palette.Night.To(SKColors.Black, .2f), Palette.Night, Palette.Deep, Palette.Slate, Palette.Slate.To(Palette.Rose, .35f));
        for (var i = 0; i < 150; i++)
            s.Oval(s.Between(Backdrop.Left, Backdrop.Right), s.Between(Backdrop.Top, 900),
                s.Between(1, 2.6f), s.Between(1, 2.6f), Palette.Paper.Fade(s.Between(.2f, .95f)), .6f);
        for (var i = 0; i < 5; i++)
            s.Oval(s.Between(0, 1080), 700 + i * 60, s.Between(240, 480), 26, Palette.Mist.Fade(.16f), 26);
        using var far = Shapes.Land(Backdrop.Right, Backdrop.Bottom, new(-200, 1010),
            new(180, 930), new(520, 990), new(860, 900), new(1300, 980));
        s.Fill(far, 0, Palette.Slate.To(Palette.Mist, .25f), Palette.Slate);
    });

    /// <param name="festive">With lamps and people on the path; without, one window is all the light there is.</param>
    public static SKImage ClimbMiddle(bool festive) => Backdrop.Draw(42, s =>
    {
        using var hill = Shapes.Land(Backdrop.Right, Backdrop.Bottom, new(-260, 1450), new(60, 1330),
            new(380, 1050), new(640, 720), new(840, 600), new(1060, 640), new(1400, 900));
        s.Fill(hill, 0, Palette.Deep.To(Palette.Slate, .5f), Palette.Deep, Palette.Night, Palette.Night);

        // Steps wind up; a small light stands at every bend.
        for (var i = 0; i < 90; i++)
        {
            var k = i / 90f;
            var at = Path(k);
            var width = 190 * MathF.Pow(1 - k, 1.5f) + 9;
            s.Rect(at.X - width / 2, at.Y, width, Math.Max(2, width * .07f), Palette.Mist.To(Palette.Night, .35f + .25f * k).Fade(.9f), 2);
        }
        if (!festive)
            Workshop(s, Path(.6f));
        for (var i = 1; festive && i < 12; i++)
        {
            var k = i / 12f;
            var at = Path(k);
            var size = 34 * (1 - k) + 6;
            s.Rect(at.X + size * 2.6f, at.Y - size * 1.5f, size * .8f, size * 1.5f, Palette.Ink, 3);
            s.Rect(at.X + size * 2.7f, at.Y - size * 1.4f, size * .6f, size * .6f, Palette.Cream, 2);
            s.Glow(at.X + size * 3, at.Y - size, size * 5, Palette.Amber, .85f);
        }
        if (festive)
        {
            Walker(s, Path(.54f), 124, Palette.Leaf, hem: .30f, hair: Palette.Ink, hood: true);
            Walker(s, Path(.47f), 150, Palette.Slate.To(Palette.Mist, .3f), hem: .40f, hair: SKColor.Parse("#7A4A32"));
            Walker(s, Path(.39f), 160, Palette.Paper, hem: .24f, hair: SKColor.Parse("#23424A"));
        }
        Tree(s, 930, 690, 190, 3, Palette.Rose.To(Palette.Deep, .62f));
        Tree(s, 720, 720, 110, 5, Palette.Rose.To(Palette.Deep, .7f));
    });

    /// <summary>Where somebody small has gone up with soot on their paws.</summary>
    public static SKImage Prints() => Backdrop.Draw(46, s =>
    {
        for (var i = 0; i < 36; i++)
        {
            var k = .04f + i * .021f;
            if (k is > .36f and < .64f)
                continue; // Somebody stands there.
            var size = 19 * MathF.Pow(1 - k, 1.3f);
            var at = Path(k) + new SKPoint(i % 2 * size * 2.6f - size * 3, 0);
            s.Oval(at.X, at.Y, size, size * .62f, Palette.Night);
            foreach (var toe in new[] { -1.1f, -.4f, .4f, 1.1f })
                s.Oval(at.X + toe * size, at.Y - size * (1.15f - toe * toe * .3f), size * .34f, size * .3f, Palette.Night);
        }
    });

    /// <summary>The way up, from 0 at its foot to 1 at the top.</summary>
    private static SKPoint Path(float k) =>
        new(540 + 300 * MathF.Sin(k * 8.2f) * (1 - k * .82f) + 300 * k, 1900 - 1240 * MathF.Pow(k, .82f));

    private static void Workshop(Sheet s, SKPoint door)
    {
        var (x, y) = (door.X + 30, door.Y - 70);
        s.Rect(x, y, 150, 74, Palette.Ink);
        using var roof = Shapes.Polygon(new(x - 22, y + 4), new(x + 75, y - 58), new(x + 172, y + 4));
        s.Fill(roof, Palette.Night.To(SKColors.Black, .3f));
        s.Glow(x + 48, y + 38, 230, Palette.Amber, .75f);
        s.Rect(x + 30, y + 20, 36, 36, Palette.Cream, 3);
        s.Line(x + 48, y + 20, x + 48, y + 56, 3, Palette.Ink);
    }

    public static SKImage TopFar() => Backdrop.Draw(43, s =>
    {
        s.Rect(Backdrop.Left, Backdrop.Top, Backdrop.Width, 1330 - Backdrop.Top, 0, Palette.Mist.To(Palette.Slate, .3f),
            Palette.Mist, Palette.Petal.To(Palette.Mist, .3f), Palette.Petal, Palette.Cream);
        for (var i = 0; i < 16; i++)
            s.Oval(s.Between(-100, 1200), s.Between(120, 860), s.Between(140, 420), s.Between(12, 38),
                (i % 2 == 0 ? Palette.Paper : Palette.Rose).Fade(.34f), 22);
        s.Oval(420, 1010, 74, 74, SKColors.White.To(Palette.Cream, .4f));
        s.Glow(420, 1010, 760, Palette.Amber.To(Palette.Cream, .4f), .9f);

        const float sea = 1040;
        s.Rect(Backdrop.Left, sea, Backdrop.Width, 500, 0, Palette.Cream.To(Palette.Mist, .3f),
            Palette.Mist, Palette.Mist.To(Palette.Slate, .5f));
        for (var i = 0; i < 120; i++)
        {
            var down = MathF.Pow(s.Random.NextSingle(), 1.5f);
            var spread = 40 + down * 560;
            s.Rect(420 + s.Between(-1, 1) * spread, sea + 4 + down * 300,
                20 + down * 110, 2 + down * 5, Palette.Paper.Fade(s.Between(.15f, .7f)), 2);
        }
        using var cape = Shapes.Land(Backdrop.Right, 1130, new(640, 1062), new(820, 1010), new(1000, 972), new(1280, 930));
        using var below = Shapes.Box(600, 900, 900, 144);
        s.Canvas.Save();
        s.Canvas.ClipPath(below, SKClipOperation.Intersect, true);
        s.Fill(cape, Palette.Mist.To(Palette.Slate, .45f));
        s.Canvas.Restore();
    });

    public static SKImage TopMiddle() => Backdrop.Draw(44, s =>
    {
        // The town below, half in mist.
        using var slope = Shapes.Land(Backdrop.Right, Backdrop.Bottom, new(-260, 1190),
            new(200, 1250), new(620, 1300), new(1000, 1210), new(1400, 1130));
        s.Fill(slope, 0, Palette.Leaf.To(Palette.Mist, .55f), Palette.Leaf.To(Palette.Mist, .2f), Palette.Leaf);
        for (var i = 0; i < 60; i++)
        {
            float x = s.Between(-120, 780), y = 1236 + MathF.Pow(s.Random.NextSingle(), 1.5f) * 120, size = 16 + (y - 1230) * .18f;
            var wall = Palette.Paper.To(Palette.Rose, s.Between(0, .5f)).To(Palette.Mist, .35f);
            s.Rect(x, y, size * 1.3f, size, wall);
            using var roof = Shapes.Polygon(new(x - 4, y), new(x + size * .65f, y - size * .7f), new(x + size * 1.3f + 4, y));
            s.Fill(roof, Palette.Ember.To(Palette.Mist, .45f));
        }
        s.Haze(1180, 1420, Palette.Paper, .6f);
    });

    public static SKImage TopNear() => Backdrop.Draw(45, s =>
    {
        using var grass = Shapes.Land(Backdrop.Right, Backdrop.Bottom, new(-260, 1470),
            new(160, 1520), new(560, 1490), new(960, 1390), new(1400, 1330));
        s.Fill(grass, 0, Palette.Leaf.To(Palette.Cream, .38f), Palette.Leaf, Palette.Leaf.To(Palette.Deep, .55f), Palette.Deep);
        LampArt.Post(s);
        for (var i = 0; i < 420; i++)
        {
            var x = s.Between(Backdrop.Left, Backdrop.Right);
            var y = 1500 + MathF.Pow(s.Random.NextSingle(), 1.3f) * 640;
            var height = 14 + (y - 1480) * .07f;
            s.Line(x, y, x + s.Between(-9, 9), y - height, 2 + height * .05f,
                Palette.Leaf.To(i % 4 == 0 ? Palette.Cream : Palette.Deep, s.Between(.1f, .5f)).Fade(.7f));
        }
        for (var i = 0; i < 220; i++)
            s.Oval(s.Between(Backdrop.Left, Backdrop.Right), 1510 + MathF.Pow(s.Random.NextSingle(), 1.4f) * 640,
                s.Between(4, 10), s.Between(2, 5), Palette.Petal.Fade(s.Between(.4f, .95f)));
        Tree(s, 1060, 1420, 900, 7, Palette.Petal);
    });

    /// <summary>A cherry tree: a leaning trunk under clouds of blossom.</summary>
    private static void Tree(Sheet s, float x, float foot, float height, int seed, SKColor blossom)
    {
        var random = new Random(seed);
        var bark = Bark.To(blossom, .10f);
        SKPoint At(float right, float up) => new(x + height * right, foot - height * up);
        using var trunk = Shapes.Curve(true, At(-.055f, 0), At(-.04f, .34f), At(-.13f, .62f), At(-.10f, .64f),
            At(.015f, .40f), At(.10f, .66f), At(.13f, .64f), At(.05f, .34f), At(.07f, 0));
        s.Fill(trunk, 0, bark.To(SKColors.Black, .15f), bark, bark.To(SKColors.Black, .25f));
        foreach (var (shade, count, spread) in new[] { (.34f, 34, 1f), (.14f, 46, .94f), (-.3f, 40, .82f), (-.62f, 26, .6f) })
            for (var i = 0; i < count; i++)
            {
                var turn = random.NextSingle() * MathF.Tau;
                var away = MathF.Sqrt(random.NextSingle()) * spread;
                var colour = shade > 0 ? blossom.To(Palette.Rose.To(Bark, .25f), shade * 1.6f) : blossom.To(SKColors.White, -shade);
                var size = height * (.045f + random.NextSingle() * .06f) * (shade < -.5f ? .6f : 1);
                var across = MathF.Cos(turn) * away * height * .52f;
                var down = MathF.Sin(turn) * away * height * .29f;
                var y = foot - height * .84f + down + shade * height * .10f;
                s.Oval(x + across, y, size * 1.25f, size, colour.Fade(.92f), height * .004f);
            }

        // Single blossoms break the outline and catch the light.
        for (var i = 0; i < height * .9f; i++)
        {
            var turn = random.NextSingle() * MathF.Tau;
            var away = .55f + random.NextSingle() * .62f;
            var size = height * (.006f + random.NextSingle() * .010f);
            var high = MathF.Sin(turn) * away;
            s.Oval(x + MathF.Cos(turn) * away * height * .55f, foot - height * .84f + high * height * .33f, size * 1.3f, size,
                blossom.To(high < 0 ? SKColors.White : Palette.Rose, random.NextSingle() * .7f).Fade(.9f));
        }
    }

    /// <summary>Somebody who climbs with a lantern on a pole, seen from behind in its light.</summary>
    /// <param name="hem">Where the coat ends, as a share of the height.</param>
    private static void Walker(Sheet s, SKPoint foot, float height, SKColor coat, float hem, SKColor hair, bool hood = false)
    {
        SKPoint At(float right, float up) => new(foot.X + height * right, foot.Y - height * up);
        var form = new Form(s, 1);
        var dark = Palette.Night.To(SKColors.Black, .2f);
        void Fill(SKColor colour, params SKPoint[] points)
        {
            using var shape = Shapes.Curve(true, points);
            form.Fill(shape, colour.To(Palette.Night, .52f), dark, height * .07f, height * .014f, height * .03f);
        }

        // One leg is already on the next step.
        Fill(Palette.Ink, At(-.10f, hem + .05f), At(-.10f, .02f), At(-.02f, 0), At(-.01f, hem + .05f));
        Fill(Palette.Ink, At(.01f, hem + .05f), At(.04f, .09f), At(.12f, .08f), At(.11f, hem + .05f));
        Fill(coat, At(-.16f, hem), At(-.15f, .55f), At(-.13f, .77f), At(-.05f, .82f), At(.05f, .82f), At(.13f, .77f),
            At(.14f, .55f), At(.17f, hem), At(0, hem - .02f));
        s.Line(At(.15f, .52f).X, At(.15f, .52f).Y, At(.40f, 1.10f).X, At(.40f, 1.10f).Y, height * .018f, Palette.Ink);
        Fill(coat, At(.07f, .77f), At(.14f, .74f), At(.20f, .56f), At(.17f, .52f), At(.11f, .58f));
        if (hood)
            Fill(coat, At(-.09f, .79f), At(-.10f, .90f), At(0, 1.01f), At(.10f, .90f), At(.09f, .79f));
        else
            Fill(hair, At(-.075f, .83f), At(-.09f, .92f), At(0, 1), At(.09f, .92f), At(.075f, .83f), At(0, .80f));
        s.Lantern(At(.40f, .98f).X, At(.40f, .98f).Y, height * .2f, Palette.Paper, 1, hangs: false);
    }
}
