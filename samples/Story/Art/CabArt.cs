/*
 * Paints the three pictures of the driver's cab, with wood and brass colours taken from TramArt.
 * Inside is a backdrop in screen coordinates, built from back to front with Dial and Seat as its
 * helpers, and its panes are erased to transparency. Lever and Bell are separate sheets with
 * coordinates of their own, drawn anew for each state, so their arguments alone decide what moves.
 * Within each, the order of painting and of canvas turns decides what covers or moves with what.
 */
using SkiaSharp;
using static Storvane.Samples.Story.TramArt;

namespace Storvane.Samples.Story;

/// <summary>The driver's place at the front of the tram: a warm seat, a lever and a bell.</summary>
internal static class CabArt
{
    private static readonly SKColor Velvet = SKColor.Parse("#2F7A72"), Cord = SKColor.Parse("#C9573E");

    /// <summary>Everything that stays where it is. The panes are cut out, so that the street shows behind them.</summary>
    public static SKImage Inside() => Backdrop.Draw(27, s =>
    {
        // The wall and its glow must be painted before the panes are cut, or they would fill the
        // holes again.
        s.Cover(WoodShade.To(SKColors.Black, 0.2f), WoodShade.To(Wood, 0.6f), WoodShade, WoodShade.To(SKColors.Black, 0.4f));
        s.Glow(300, 60, 700, Palette.Cream, 0.5f);
        // Left edge and width of each pane. They leave posts 50 wide, and since a frame reaches 22
        // beyond its pane, 6 of the wall shows between two frames.
        foreach (var (x, width) in new[] { (-150f, 330f), (230f, 620f), (900f, 330f) })
        {
            s.Rect(x - 22, 178, width + 44, 884, 52, Brass.To(Palette.Cream, 0.2f), Brass.To(WoodShade, 0.3f), WoodShade.To(Brass, 0.3f));
            s.Rect(x - 12, 188, width + 24, 864, WoodShade.To(SKColors.Black, 0.3f), 44);
            using var hole = Shapes.Box(x, 200, width, 840, 34);
            // Clear erases whatever lies under the shape, so the white has no effect on the
            // result. It has to follow the frame and precede the drops, which stay on the empty
            // glass.
            s.Fill(hole, SKShader.CreateColor(SKColors.White), mode: SKBlendMode.Clear);
            // Drops go by width, so that all panes are equally wet: 66 on a narrow one, 124 on the
            // wide one.
            for (var i = 0; i < width / 5; i++)
            {
                var (at, size) = (new SKPoint(x + s.Between(8, width - 8), s.Between(210, 1030)), s.Between(2, 6));
                s.Oval(at.X, at.Y, size, size * 1.3f, Palette.Mist.Fade(0.35f));
                s.Oval(at.X - size * 0.3f, at.Y + size * 0.5f, size * 0.4f, size * 0.4f, SKColors.White.Fade(0.7f));
            }
        }
        // The wiper rests.
        s.Line(540, 1040, 300, 960, 9, Palette.Ink);
        s.Line(250, 1010, 420, 900, 7, Palette.Ink);

        // The desk, lit by the lamp above.
        using (var desk = Shapes.Polygon(new(Backdrop.Left, 1072), new(Backdrop.Right, 1072), new(Backdrop.Right, 1236),
            new(Backdrop.Left, 1236)))
            s.Fill(desk, 0, Wood.To(WoodShade, 0.4f), Wood.To(Palette.Cream, 0.2f));
        s.Rect(Backdrop.Left, 1230, Backdrop.Width, 18, 4, Brass.To(Palette.Cream, 0.4f), Brass.To(WoodShade, 0.5f));
        // Reaches down to 2248, a little past the backdrop's bottom at 2200, so the last of the
        // gradient is cut off.
        s.Rect(Backdrop.Left, 1248, Backdrop.Width, 1000, 0, Wood.To(WoodShade, 0.35f), WoodShade, WoodShade.To(SKColors.Black, 0.4f));
        for (var x = Backdrop.Left; x < Backdrop.Right; x += 92)
            s.Line(x, 1256, x, 2200, 4, WoodShade.To(SKColors.Black, 0.4f).Fade(0.6f));
        s.Glow(700, 1120, 420, Palette.Cream, 0.35f, 0.5f);
        // The turn is the needle's angle from upright, in degrees; negative leans left.
        foreach (var (x, turn) in new[] { (480f, -50f), (592, 35) })
            Dial(s, x, 1330, turn);

        Seat(s, new(836, 1376));
    });

    private static void Dial(Sheet s, float x, float y, float turn)
    {
        s.Oval(x, y, 52, 52, Brass.To(WoodShade, 0.4f));
        s.Oval(x, y, 45, 45, Brass);
        s.Oval(x, y, 38, 38, Palette.Paper.To(Palette.Amber, 0.2f));
        s.Canvas.Save();
        // The needle is drawn upright and the canvas turned under it. Without the restore, the
        // next dial and the seat would be turned too.
        s.Canvas.RotateDegrees(turn, x, y);
        s.Line(x, y + 6, x, y - 28, 4, Palette.Ember);
        s.Canvas.Restore();
        s.Oval(x, y, 5, 5, Palette.Ink);
    }

    /// <summary>A round stool. Somebody small and round has just left its cushion.</summary>
    private static void Seat(Sheet s, SKPoint at)
    {
        var form = new Form(s, -1);
        s.Oval(at.X, at.Y + 500, 200, 40, SKColors.Black.Fade(0.4f), 16);
        s.Rect(at.X - 24, at.Y + 60, 48, 460, 0, Brass.To(WoodShade, 0.5f), Brass, WoodShade);
        // The side is a little wider than the cushion and sits 24 lower, so about 42 of it shows
        // below the front edge while its back stays hidden.
        using (var side = Shapes.Oval(at.X, at.Y + 24, 214, 84))
            form.Fill(side, Velvet.To(WoodShade, 0.25f), Velvet.To(SKColors.Black, 0.6f), 26, 5, 14);
        using var cushion = Shapes.Oval(at.X, at.Y, 208, 66);
        form.Fill(cushion, Velvet.To(Palette.Cream, 0.16f), Velvet.To(WoodShade, 0.2f), 16, 0, 10);
        s.Stroke(cushion, 6, Velvet.To(Palette.Cream, 0.35f));

        // The dent, with a button in its middle that pulls the cloth into creases.
        s.Oval(at.X, at.Y - 2, 98, 31, Velvet.To(SKColors.Black, 0.5f).Fade(0.55f), 9);
        // A lighter oval, set 11 lower than the dark one, leaves the shadow mostly along the far
        // rim, which makes the cloth look hollow.
        s.Oval(at.X, at.Y + 9, 84, 23, Velvet.To(Palette.Cream, 0.1f).Fade(0.8f), 9);
        for (var i = 0; i < 8; i++)
        {
            // The half step puts the creases at 22.5, 67.5 degrees and so on, so none is level or
            // upright. Their points lie on flat ellipses, 80 by 25 and 150 by 47, in about the
            // same proportion as the cushion.
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.PI / 4);
            using var crease = Taper.Line(t => 6 * (1 - t), new(at.X, at.Y + 3), new(at.X + cos * 80, at.Y + 3 + sin * 25),
                new(at.X + cos * 150, at.Y + sin * 47));
            s.Fill(crease, Velvet.To(SKColors.Black, 0.6f).Fade(0.8f), 1);
        }
        // Covers the point where the creases meet, so it comes after them.
        s.Oval(at.X, at.Y + 3, 16, 8, Velvet.To(Palette.Cream, 0.35f));
        s.Glow(at.X, at.Y - 20, 300, Palette.Amber, 0.35f, 0.7f);
    }

    /// <summary>The lever, 600×780.</summary>
    /// <param name="on">Whether it has been moved, by whomever.</param>
    /// <param name="hairs">Whether there are three grey hairs on it.</param>
    public static SKImage Lever(bool on, bool hairs)
    {
        using var s = new Sheet(600, 780, 24);
        // Its plate, with a notch for every speed.
        s.Oval(300, 596, 250, 106, SKColors.Black.Fade(0.5f), 10);
        s.Oval(300, 584, 240, 98, Brass.To(WoodShade, 0.45f));
        s.Oval(300, 574, 230, 90, Brass.To(WoodShade, 0.15f));
        for (var i = 0; i < 9; i++)
        {
            // Nine notches from about 202 to 338 degrees, which is the far side of the plate as y
            // points down. The fifth, at 1.12 + 4 * 0.095 = 1.5 times pi, is straight up, from
            // (300, 504) to (300, 494).
            var (sin, cos) = MathF.SinCos(MathF.PI * (1.12f + i * 0.095f));
            s.Line(300 + cos * 186, 574 + sin * 70, 300 + cos * 212, 574 + sin * 80, 7, WoodShade);
        }

        // The plate is finished, so only the lever turns, about the plate's centre. Nothing
        // restores the canvas, because all that follows belongs to the lever, the hairs included.
        s.Canvas.RotateDegrees(on ? 26 : 0, 300, 574);
        var form = new Form(s, 1);
        using (var arm = Taper.Line(t => 58 - 14 * t, new(300, 580), new(306, 440), new(290, 300)))
            form.Fill(arm, Brass, WoodShade, 16, 5, 8);
        using (var collar = Shapes.Box(252, 322, 84, 34, 12))
            form.Fill(collar, Brass.To(Palette.Cream, 0.3f), WoodShade, 10, 4, 5);
        // Painted over the arm, whose end at y = 300 disappears behind the knob.
        using var knob = Shapes.Curve(true, new(290, 120), new(372, 150), new(402, 226), new(372, 300), new(292, 330), new(212, 300),
            new(180, 226), new(210, 150));
        form.Fill(knob, WoodShade.To(Wood, 0.5f), WoodShade.To(SKColors.Black, 0.5f), 44, 8, 22);
        s.Oval(340, 178, 32, 18, Palette.Paper.Fade(0.5f), 9);
        SKPoint[][] fallen =
        [
            [new(250, 196), new(300, 160), new(372, 132), new(452, 142)], [new(330, 262), new(262, 236), new(190, 176), new(124, 176)],
            [new(262, 292), new(330, 284), new(398, 300), new(456, 274)]
        ];
        foreach (var hair in hairs ? fallen : [])
        {
            // Thin at both ends, 0.8, and thickest in the middle, 3.
            using var strand = Taper.Line(t => 0.8f + 2.2f * MathF.Sin(t * MathF.PI), hair);
            s.Fill(strand, Palette.Mist.To(SKColors.White, 0.75f));
        }
        return s.Snapshot();
    }

    /// <summary>The bell over the driver's seat and the cord that rings it, 600×600.</summary>
    /// <param name="turn">How far the bell has swung, in degrees. The cord never swings: the bell rings by itself.</param>
    /// <param name="loudness">Of its sound, from 0 to 1.</param>
    public static SKImage Bell(float turn, float loudness)
    {
        using var s = new Sheet(600, 600, 25);
        var form = new Form(s, 1);
        s.Line(100, 116, 500, 116, 18, WoodShade.To(Brass, 0.3f));
        s.Line(100, 111, 500, 111, 4, Palette.Cream.Fade(0.6f), 1);
        s.Canvas.Save();
        // Transforms apply to a point in reverse: it is scaled, then shifted, then turned. The top
        // of the hanger, (230, 110), lands at about (202, 109), close to the pivot at (200, 116),
        // so the bell swings from its bar.
        s.Canvas.RotateDegrees(turn, 200, 116);
        s.Canvas.Translate(-10, 8);
        s.Canvas.Scale(0.92f);
        s.Line(230, 110, 230, 170, 16, Brass.To(WoodShade, 0.4f));
        // The clapper precedes the bell, so only its lower end shows: it reaches 354, the rim 332.
        s.Oval(230, 330, 22, 24, WoodShade.To(Brass, 0.3f));
        using (var bell = Shapes.Curve(true, new(230, 150), new(282, 168), new(306, 226), new(318, 284), new(344, 318), new(230, 332),
            new(116, 318), new(142, 284), new(154, 226), new(178, 168)))
            form.Fill(bell, Brass.To(Palette.Cream, 0.12f), WoodShade.To(Brass, 0.2f), 44, 8, 22);
        s.Oval(270, 214, 12, 34, Palette.Paper.Fade(0.55f), 7);
        s.Canvas.Restore();
        // Silence draws no waves. Otherwise there are three pairs, as i / 2 is a whole number:
        // radii 130, 156 and 182. Even ones span -14 to 30 degrees on the right, odd ones 150 to
        // 194, their mirror image on the left.
        for (var i = 0; loudness > 0 && i < 6; i++)
        {
            using var sound = new SKPathBuilder();
            var radius = 130 + i / 2 * 26;
            sound.AddArc(new SKRect(212 - radius, 250 - radius, 212 + radius, 250 + radius), i % 2 == 0 ? -14 : 150, 44);
            using var line = sound.Detach();
            // Waves grow thinner and fainter outwards: the last is 3 wide, with an opacity of 0.35
            // times the loudness.
            s.Stroke(line, 8 - i, Palette.Cream.Fade((0.9f - i * 0.11f) * loudness), 1);
        }

        using var cord = Taper.Line(_ => 15, new(430, 112), new(430, 300), new(430, 396));
        form.Fill(cord, Cord, Cord.To(Palette.Ink, 0.5f), 5, 2, 3);
        // Slanted strokes, 17 apart, make the cord look twisted. They end before 390, and the
        // grip, painted afterwards from 380 down, hides the cord's end.
        for (var y = 126; y < 390; y += 17)
            s.Line(424, y + 7, 436, y, 3, Cord.To(Palette.Ink, 0.5f).Fade(0.8f));
        using var grip = Shapes.Curve(true, new(430, 380), new(456, 394), new(462, 436), new(450, 480), new(430, 490), new(410, 480),
            new(398, 436), new(404, 394));
        form.Fill(grip, Wood.To(Palette.Cream, 0.3f), WoodShade, 18, 5, 9);
        return s.Snapshot();
    }
}
