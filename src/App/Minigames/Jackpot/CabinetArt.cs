/*
 * Paints the two still pictures of the slot machine, the night scene and the cabinet, by laying
 * shapes over one another on a Sheet, so the order of the calls decides what hides what. Backdrop
 * works from the sky through houses, haze and lanterns to the counter. Machine first maps the
 * canvas to the scene's units, then calls a helper for each part, and these use fixed coordinates
 * mirrored about x = 360. Much of the detail takes its numbers from the sheet's random sequence,
 * so an added or moved draw also alters the ones after it.
 */
using SkiaSharp;
using Storvane.Studio;

namespace Storvane.App;

/// <summary>A festival stall at night: lanterns far behind, and on the counter a wooden machine under a small roof.</summary>
internal static class CabinetArt
{
    /// <summary>The y coordinate of the counter's back edge.</summary>
    public const float Counter = 968;

    /// <summary>The x coordinate of each reel's middle.</summary>
    public static readonly float[] Reels = [170, 360, 550];

    /// <summary>
    /// ChestArt imports these through a static using, so a change here recolours the chest as well
    /// as the machine.
    /// </summary>
    public static readonly SKColor
        Wood = SKColor.Parse("#8E5639"), DarkWood = SKColor.Parse("#4B2A27"), LitWood = SKColor.Parse("#D0905A"),
        Brass = SKColor.Parse("#E9B968"), DarkBrass = SKColor.Parse("#9A6233");

    /// <summary>2280×1280, wide enough for most windows; upright ones show its middle.</summary>
    public static SKImage Backdrop()
    {
        using var s = new Sheet(2280, 1280, 11);
        s.Rect(0, 0, 2280, Counter, 0,
            Palette.Night.To(Palette.Ink, 0.3f), Palette.Night, Palette.Deep, Palette.Slate.To(Palette.Rose, 0.25f));
        // Each step is 92% of the house's width, so the next house overlaps one 200 wide by 16
        // units and no gap opens between the walls.
        for (var x = -60f; x < 2280;)
        {
            var width = s.Between(110, 210);
            House(s, x, s.Between(640, 780), width);
            x += width * 0.92f;
        }
        // Laid over the houses but before the lanterns and the counter, which therefore stay clear
        // of it.
        s.Haze(640, Counter + 60, Palette.Amber.To(Palette.Rose, 0.4f), 0.22f);
        // The strings of lanterns sag between posts that stand outside the upright picture.
        for (var row = 0; row < 3; row++)
            for (var i = 0; i < 17; i++)
            {
                // Five lanterns share a span: i % 5 gives sines of 0.31, 0.81, 1, 0.81 and 0.31,
                // which lower them by about 14, 37, 46, 37 and 14 units. Later rows hang lower,
                // smaller and more blurred, so they seem farther off.
                var (x, sag) = (i * 144f - 12 + row * 50, MathF.Sin((i % 5 + 0.5f) / 5 * MathF.PI));
                Far(s, x, 150 + row * 128 + 46 * sag, 54 - 11 * row, Palette.Paper.To(Palette.Rose, s.Between(0, 0.6f)), 3 + row);
            }

        // Has to follow the houses, whose windows can reach below the counter's edge: with a top
        // of 780 the third row starts at 988, and the edge is at 968.
        s.Rect(0, Counter, 2280, 1280 - Counter, 0, Wood.To(Palette.Ink, 0.2f), DarkWood, DarkWood.To(Palette.Ink, 0.7f));
        for (var i = 0; i < 260; i++)
        {
            var (x, y) = (s.Between(-100, 2200), s.Between(Counter + 12, 1280));
            s.Line(x, y, x + s.Between(120, 420), y + s.Between(-2, 2), 1.6f, (i % 3 == 0 ? LitWood : Palette.Ink).Fade(0.12f));
        }
        s.Line(0, Counter + 2, 2280, Counter + 2, 5, LitWood.Fade(0.8f), 1);
        s.Glow(1140, Counter + 90, 640, Palette.Amber, 0.5f, 0.3f);
        s.Grain(0.07f);
        return s.Snapshot();
    }

    /// <summary>The machine without its reels, which are drawn over it. 880×840 units, with the upper left corner at −80, 190.</summary>
    public static SKImage Machine()
    {
        const float scale = 1.5f;
        using var s = new Sheet((int)(880 * scale), (int)(840 * scale), 12);
        s.Canvas.Scale(scale);
        // The scale is set before this, so the shift counts in units: (-80, 190) lands on pixel
        // (0, 0) and (800, 1030) on (1320, 1260), the opposite corner.
        s.Canvas.Translate(80, -190);
        s.Rect(36, Counter - 10, 648, 40, Palette.Ink.Fade(0.75f), 20, 14);
        Body(s);
        Roof(s);
        Sign(s);
        Windows(s);
        s.Lantern(42, 474, 76, Palette.Paper, 1, hangs: false);
        s.Lantern(678, 474, 76, Palette.Paper, 1, hangs: false);
        return s.Snapshot();
    }

    private static void House(Sheet s, float x, float top, float width)
    {
        var wall = Palette.Night.To(Palette.Deep, s.Random.NextSingle());
        s.Rect(x, top, width, Counter - top, wall, 0, 3);
        using var roof = Shapes.Polygon(new(x - 16, top + 8), new(x + width / 2, top - 46), new(x + width + 16, top + 8));
        s.Fill(roof, wall.To(Palette.Ink, 0.4f), 3);
        // Each of the six windows is lit with a chance of two in three; a dark one is not drawn at
        // all.
        for (var row = 0; row < 3; row++)
            for (var column = 0; column < 2; column++)
                if (s.Random.Next(3) > 0)
                {
                    var (left, up) = (x + width * (0.2f + 0.38f * column), top + 40 + row * 84);
                    var light = Palette.Amber.To(Palette.Cream, s.Random.NextSingle());
                    s.Rect(left, up, width * 0.2f, 40, light.Fade(s.Between(0.35f, 0.8f)), 3, 4);
                    s.Glow(left + width * 0.1f, up + 20, 70, Palette.Amber, 0.35f);
                }
    }

    /// <summary>A lantern out of focus.</summary>
    private static void Far(Sheet s, float x, float y, float size, SKColor paper, float blur)
    {
        s.Line(x, y - size * 0.6f, x + 72, y - size * 0.6f, 2, Palette.Ink.Fade(0.5f), 1);
        s.Glow(x, y, size * 2.4f, Palette.Amber, 0.5f);
        s.Oval(x, y, size * 0.42f, size * 0.5f, paper.To(Palette.Amber, 0.45f), blur);
        s.Glow(x, y + size * 0.1f, size * 0.5f, SKColors.White, 0.6f);
    }

    private static void Body(Sheet s)
    {
        using var body = Shapes.Polygon(new(64, 352), new(360, 322), new(656, 352), new(656, 982), new(64, 982));
        s.Fill(body, 0, DarkWood, Wood, Wood.To(LitWood, 0.35f), Wood, DarkWood);
        var form = new Form(s, 1);
        form.Inside(body, () =>
        {
            // Seven seams, 74 apart, divide the width of 592 into eight boards. They run past the
            // slanted top and the bottom and rely on Inside to end at the outline.
            for (var i = 1; i < 8; i++)
                s.Line(64 + i * 74, 300, 64 + i * 74, 990, 2, DarkWood.Fade(0.5f));
            for (var i = 0; i < 240; i++)
            {
                float x = s.Between(64, 656), y = s.Between(300, 980);
                s.Line(x, y, x + s.Between(-2, 2), y + s.Between(20, 120), 1.4f, (i % 3 == 0 ? LitWood : DarkWood).Fade(0.16f));
            }
            // These two glows stand for the light of the lanterns that Machine draws at x = 42 and
            // 678, so they have to move with them.
            s.Glow(64, 500, 230, Palette.Amber, 0.75f);
            s.Glow(656, 500, 230, Palette.Amber, 0.75f);
            s.Rect(64, 300, 592, 120, 0, Palette.Ink.Fade(0.8f), Palette.Ink.Fade(0));
        });
        s.Stroke(body, 3, DarkWood.To(Palette.Ink, 0.4f).Fade(0.8f));
        Board(s, 46, 944, 628, 42);
    }

    private static void Board(Sheet s, float x, float y, float width, float height)
    {
        s.Rect(x, y, width, height, 9, LitWood, Wood, DarkWood);
        s.Line(x + 8, y + 2.5f, x + width - 8, y + 2.5f, 2.5f, Palette.Cream.Fade(0.6f), 0.6f);
    }

    /// <summary>Tiles that catch the light of the street, with a pale edge over the eaves.</summary>
    private static void Roof(Sheet s)
    {
        // The shaded underside comes first, because the tiles then cover its upper part and leave
        // only a strip below the eaves.
        using var under = Shapes.Curve(true,
            new(20, 366), new(180, 322), new(360, 300), new(540, 322), new(700, 366), new(640, 384), new(360, 330), new(80, 384));
        s.Fill(under, DarkWood.To(Palette.Ink, 0.3f));
        using var builder = new SKPathBuilder();
        builder.MoveTo(2, 352);
        builder.CubicTo(120, 330, 210, 262, 262, 214);
        builder.LineTo(458, 214);
        builder.CubicTo(510, 262, 600, 330, 718, 352);
        builder.CubicTo(600, 346, 480, 322, 360, 322);
        builder.CubicTo(240, 322, 120, 346, 2, 352);
        builder.Close();
        using var roof = builder.Detach();
        s.Fill(roof, 0, Palette.Slate.To(Palette.Mist, 0.2f), Palette.Deep, Palette.Night);
        new Form(s, 1).Inside(roof, () =>
        {
            // The ridges fan out from 8.4 units apart at the top to 30 at the eaves. The outermost
            // end at x = 0 and 720, just beyond the roof's corners at 2 and 718, where Inside cuts
            // them.
            for (var i = -12; i <= 12; i++)
            {
                using var ridge = Shapes.Curve(false, new(360 + i * 8.4f, 212), new(360 + i * 15, 262), new(360 + i * 30, 352));
                s.Stroke(ridge, 3.5f, Palette.Night.Fade(0.55f));
                // The same curve, moved 2.5 units to the right, gives the lit flank of the ridge.
                // Without Restore the shifts would add up from ridge to ridge.
                s.Canvas.Save();
                s.Canvas.Translate(2.5f, 0);
                s.Stroke(ridge, 1.6f, Palette.Mist.Fade(0.35f));
                s.Canvas.Restore();
            }
        });
        using var eaves = Shapes.Curve(false,
            new(2, 353), new(130, 342), new(250, 327), new(360, 323), new(470, 327), new(590, 342), new(718, 353));
        // Follows the roof's lower edge and hides the ends of the ridges; the narrower brass
        // stroke leaves 2 units of ink on either side.
        s.Stroke(eaves, 9, Palette.Ink);
        s.Stroke(eaves, 5, Brass);
        s.Rect(250, 202, 220, 18, 9, Palette.Slate, Palette.Night);
    }

    /// <summary>The board with the player's points: a coin, and room for the number.</summary>
    private static void Sign(Sheet s)
    {
        s.Rect(214, 344, 292, 66, Palette.Ink.Fade(0.55f), 33, 8);
        s.Rect(214, 340, 292, 66, 33, Brass, DarkBrass);
        s.Rect(219, 345, 282, 56, 28, Palette.Night, Palette.Deep);
        s.Canvas.Save();
        // Coin paints around the origin, so the canvas is moved to the coin's place, halfway down
        // the sign. A share of 0 shows its full face.
        s.Canvas.Translate(250, 373);
        CoinEffects.Coin(s, 0);
        s.Canvas.Restore();
    }

    private static void Windows(Sheet s)
    {
        s.Rect(72, 422, 576, 436, Palette.Ink.Fade(0.6f), 26, 10);
        s.Rect(74, 420, 572, 440, 24, Palette.Cream, Brass, DarkBrass, Brass);
        s.Rect(80, 426, 560, 428, 19, DarkWood.To(Palette.Ink, 0.5f), DarkWood);
        foreach (var x in Reels)
        {
            // Openings 176 wide around the reels' middles span 82 to 258, 272 to 448 and 462 to
            // 638, which leaves bars of 14 units and fits the panel from 80 to 640. Moving a reel
            // means checking these sums.
            using var hole = Shapes.Box(x - 88, 434, 176, 412, 13);
            s.Stroke(hole, 4, DarkWood.To(Palette.Ink, 0.6f));
        }
        foreach (var side in new[] { -1, 1 })
        {
            // The sign of side mirrors the arrow about x = 360. Both tips point inwards at y =
            // 640, the middle height of the openings.
            using var mark = Shapes.Polygon(new(360 + side * 292, 622), new(360 + side * 270, 640), new(360 + side * 292, 658));
            s.Fill(mark, Palette.Ember);
            s.Stroke(mark, 2, Palette.Cream.Fade(0.8f));
        }
    }
}
