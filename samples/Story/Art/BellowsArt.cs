/*
 * Paints the bellows in one of two positions, open or pressed, from back to front: nose, leather
 * folds, lower board, upper board and hand. The whole drawing is tilted about the end of the nose,
 * so that point stays put in both pictures. Only the angle of the upper board differs, and the
 * folds are computed from it so that they meet the board.
 */
using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>The bellows of the workshop's kiln, with the reader's hand on them.</summary>
internal static class BellowsArt
{
    /// <summary>
    /// Static fields are set in the order written, so Dark has to come before Leather, which is
    /// mixed from it.
    /// </summary>
    private static readonly SKColor Wood = WorkshopArt.Clay.To(Palette.Cream, 0.2f), Dark = WorkshopArt.Timber,
        Leather = Dark.To(WorkshopArt.Clay, 0.5f), Brass = SKColor.Parse("#D9A24E");

    /// <summary>Where the two boards meet.</summary>
    private static readonly SKPoint Hinge = new(620, 326);

    /// <summary>900×1300, with the end of their nose at (860, 330).</summary>
    public static SKImage Draw(bool pressed)
    {
        using var s = new Sheet(900, 1300, 35);
        var form = new Form(s, 1);
        var opening = pressed ? 5f : 24;
        s.Canvas.RotateDegrees(-12, 860, 330);
        using (var nose = Shapes.Polygon(new(600, 300), new(860, 322), new(860, 342), new(600, 366)))
            form.Fill(nose, Brass, Brass.To(Dark, 0.6f), 10, 4, 5);

        // Leather folds between the boards.
        var (sin, cos) = MathF.SinCos(opening * MathF.PI / 180);
        // Turns a point about the hinge just as the canvas is turned for the upper board below. At
        // 24 degrees Upper(400, 0) is about (255, 163); at 5 degrees it is about (221, 291).
        SKPoint Upper(float along, float down) => Hinge + new SKPoint(-along * cos - down * sin, -along * sin + down * cos);
        using (var folds = Shapes.Curve(true, Hinge, Upper(200, 0), Upper(400, 0), Upper(440, 20 + opening * 2), new(180, 350),
            new(220, 380), new(420, 374), new(620, 350)))
        {
            form.Fill(folds, Leather, Dark, 22, 5, 14);
            form.Inside(folds, () =>
            {
                var (top, bottom) = (Upper(450, 0), new SKPoint(160, 370));
                for (var i = 1; i < 6; i++)
                {
                    // Five creases fan out from the hinge to points that divide the open end into
                    // sixths.
                    var end = new SKPoint(top.X + (bottom.X - top.X) * i / 6, top.Y + (bottom.Y - top.Y) * i / 6);
                    s.Line(620, 338, end.X, end.Y, 7, Dark.Fade(0.75f), 2);
                    s.Line(620, 334, end.X, end.Y - 8, 3, Palette.Cream.Fade(0.28f), 1);
                }
            });
        }
        DrawBoard(form, 362);
        // Only what follows is turned, so the lower board stays and the hand rides on the upper
        // one.
        s.Canvas.RotateDegrees(opening, Hinge.X, Hinge.Y);
        DrawBoard(form, 312);
        DrawHand(form);
        return s.Snapshot();
    }

    /// <summary>
    /// Here y is the board's middle line, and the studs run along it.
    /// </summary>
    private static void DrawBoard(Form form, float y)
    {
        using var board = Shapes.Curve(true, new(640, y - 10), new(420, y - 16), new(230, y - 14), new(60, y - 12), new(60, y + 14),
            new(230, y + 12), new(420, y + 14), new(640, y + 10));
        form.Fill(board, Wood, Dark, 9, 4, 5);
        for (var x = 240; x < 620; x += 44)
            form.Sheet.Oval(x, y, 5, 5, Brass);
    }

    private static void DrawHand(Form form)
    {
        var hand = HoldingHand.Reader;
        // The sleeve comes first, so that the fist covers its end.
        using (var sleeve = Shapes.Curve(true, new(110, 330), new(140, 420), new(40, 640), new(-120, 1300), new(-430, 1200),
            new(-120, 500), new(30, 340)))
            form.Fill(sleeve, hand.Sleeve, hand.SleeveShade, 34, 7, 22);
        using (var fist = Shapes.Curve(true, new(76, 286), new(130, 266), new(186, 284), new(196, 340), new(170, 396), new(104, 400),
            new(66, 350)))
            hand.Fill(form, fist, new(130, 330), 10);
        for (var x = 110; x < 180; x += 28)
            form.Sheet.Line(x, 276, x - 6, 322, 4, hand.Shade.Fade(0.8f), 1);
    }
}
