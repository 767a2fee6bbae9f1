using SkiaSharp;
using Storvane.Host;

namespace Storvane.Samples.Story;

/// <summary>The last tram, from outside and from inside.</summary>
internal static class TramArt
{
    private static readonly SKColor Body = SKColor.Parse("#8E3B33"), BodyShade = SKColor.Parse("#5C2730"),
        Wood = SKColor.Parse("#7A4630"), WoodShade = SKColor.Parse("#3E2426"), Brass = SKColor.Parse("#D9A24E");

    /// <summary>The wood around the driver's seat, from its top to its bottom.</summary>
    private static readonly SKColor[] Panelling = [WoodShade.To(Wood, 0.6f), WoodShade, WoodShade.To(SKColors.Black, 0.45f)];

    /// <summary>The tram as it comes towards the stop, 760×980 with room for its light.</summary>
    /// <param name="drawDriver">Draws the driver behind the glass, on the seat at the given point.</param>
    public static SKImage Front(Action<Sheet, SKPoint>? drawDriver = null)
    {
        using var s = new Sheet(760, 980, 21);
        const float middle = 380;
        s.Glow(middle, 470, 380, Palette.Amber, 0.55f, 1.15f);
        s.Oval(middle, 914, 270, 26, SKColors.Black.Fade(0.5f), 12);

        s.Line(middle, 150, middle - 60, 40, 8, Palette.Ink);
        s.Line(middle, 150, middle + 60, 40, 8, Palette.Ink);
        s.Line(middle - 90, 40, middle + 90, 40, 8, Palette.Ink);

        using var hull = Shapes.Curve(true,
            new(136, 240), new(190, 166), new(middle, 142), new(570, 166), new(624, 240),
            new(640, 560), new(622, 850), new(middle, 880), new(138, 850), new(120, 560));
        s.Fill(hull, 0, BodyShade, Body, Body.To(Palette.Ember, 0.3f), BodyShade);
        s.Canvas.Save();
        s.Canvas.ClipPath(hull, SKClipOperation.Intersect, true);
        using var band = Shapes.Curve(true, new(124, 612), new(middle, 626), new(636, 612), new(634, 668), new(middle, 684), new(126, 668));
        s.Fill(band, 0, Palette.Cream, Palette.Amber.To(Palette.Cream, 0.4f));
        s.Canvas.Restore();

        foreach (var (x, width) in new[] { (164f, 116f), (296f, 168f), (480f, 116f) })
        {
            s.Rect(x - 8, 262, width + 16, 322, Palette.Ink.To(BodyShade, 0.4f), 26);
            s.Rect(x, 270, width, 306, 20, Palette.Cream.To(SKColors.White, 0.35f), Palette.Cream, Palette.Amber);
            s.Rect(x + 10, 470, width - 20, 106, Wood.Fade(0.45f), 12);
        }
        drawDriver?.Invoke(s, new SKPoint(middle, 576));

        s.Rect(252, 186, 256, 56, Palette.Ink, 14);
        Letters(s, "LANTERN HILL", middle, 225, 30, Palette.Cream);
        Letters(s, "7", middle, 664, 52, BodyShade);
        foreach (var x in new[] { 212f, 548f })
        {
            s.Oval(x, 752, 44, 44, Palette.Ink);
            s.Oval(x, 752, 34, 34, SKColors.White.To(Palette.Cream, 0.5f));
            s.Glow(x, 752, 200, Palette.Cream, 1);
        }
        s.Rect(130, 842, 500, 40, Palette.Ink, 14);
        s.Line(150, 250, 134, 560, 5, Palette.Cream.Fade(0.35f), 2);
        s.Line(610, 250, 628, 560, 5, Palette.Mist.Fade(0.30f), 2);
        return s.Snapshot();
    }

    public static void Driver(Sheet s, SKPoint seat)
    {
        s.Oval(seat.X, seat.Y - 172, 30, 36, Palette.Ink.Fade(0.75f));
        s.Rect(seat.X - 44, seat.Y - 136, 88, 136, Palette.Ink.Fade(0.75f), 34);
    }

    /// <summary>The wall with its windows cut out, so that the night can run past behind.</summary>
    public static SKImage Inside() => Backdrop.Draw(22, s =>
    {
        s.Cover(Wood.To(Palette.Cream, 0.25f), Wood, WoodShade.To(Wood, 0.35f), WoodShade, WoodShade.To(SKColors.Black, 0.3f));
        for (var x = Backdrop.Left; x < Backdrop.Right; x += 58)
            s.Line(x, 1080, x, 1500, 3, WoodShade.Fade(0.6f));

        // The vaulted ceiling with its row of lamps.
        using var ceiling = Shapes.Curve(true, new(-600, -400), new(1700, -400), new(1700, 190), new(540, 262), new(-600, 190));
        s.Fill(ceiling, 0, Palette.Cream.To(Wood, 0.5f), Palette.Paper.To(Wood, 0.28f), Palette.Cream.To(Wood, 0.45f));
        foreach (var x in new[] { 40f, 540, 1040 })
        {
            s.Oval(x, 128, 74, 22, Brass.To(WoodShade, 0.4f));
            s.Oval(x, 146, 60, 34, SKColors.White.To(Palette.Cream, 0.4f));
            s.Glow(x, 150, 560, Palette.Cream, 0.75f);
        }

        foreach (var (x, width) in new[] { (-190f, 330f), (210f, 660f), (940f, 330f) })
        {
            s.Rect(x - 26, 334, width + 52, 712, 54, Brass.To(Palette.Cream, 0.3f), Brass, WoodShade.To(Brass, 0.4f));
            s.Rect(x - 14, 346, width + 28, 688, WoodShade, 44);
            using var hole = Shapes.Box(x, 360, width, 660, 34);
            s.Fill(hole, SKShader.CreateColor(SKColors.White), mode: SKBlendMode.Clear);
            s.Rect(x, 470, width, 10, WoodShade);
            using var glass = Shapes.Polygon(
                new(x + width * 0.10f, 490), new(x + width * 0.34f, 490), new(x + width * 0.16f, 1010), new(x + 12, 1010));
            s.Fill(glass, Palette.Cream.Fade(0.07f));
        }

        // The bench, worn where people sit.
        s.Rect(Backdrop.Left, 1180, Backdrop.Width, 320, 30, SKColor.Parse("#2F5A5C"), SKColor.Parse("#1F4145"), SKColor.Parse("#163033"));
        for (var x = -130f; x < Backdrop.Right; x += 210)
        {
            s.Rect(x, 1196, 192, 176, 34, SKColor.Parse("#3F7470"), SKColor.Parse("#2A5656"));
            s.Line(x + 24, 1206, x + 168, 1206, 5, Palette.Cream.Fade(0.28f), 2);
        }
        s.Rect(Backdrop.Left, 1380, Backdrop.Width, 120, 26, SKColor.Parse("#4A807A"), SKColor.Parse("#24494B"));
        s.Rect(Backdrop.Left, 1500, Backdrop.Width, 800, 0, WoodShade, Palette.Ink.To(WoodShade, 0.4f), Palette.Ink);
        for (var i = 0; i < 8; i++)
            s.Line(Backdrop.Left, 1580 + i * i * 14, Backdrop.Right, 1580 + i * i * 14, 2 + i * 0.5f, SKColors.Black.Fade(0.22f));
    });

    /// <summary>A brass pole and the straps, close to the eye.</summary>
    public static SKImage Straps() => Backdrop.Draw(23, s =>
    {
        s.Rect(Backdrop.Left, 262, Backdrop.Width, 20, 10, Brass.To(SKColors.White, 0.5f), Brass, WoodShade);
        foreach (var x in new[] { 116f, 330, 742, 960 })
        {
            using var strap = Shapes.Polygon(new(x - 10, 270), new(x + 10, 270), new(x + 7, 430), new(x - 7, 430));
            s.Fill(strap, Wood.To(SKColors.Black, 0.25f));
            using var ring = Shapes.Curve(true, new(x, 424), new(x + 40, 500), new(x, 520), new(x - 40, 500));
            s.Stroke(ring, 13, Palette.Paper.To(Wood, 0.25f));
        }
        s.Rect(1004, Backdrop.Top, 34, Backdrop.Height, Brass.To(WoodShade, 0.45f));
        s.Rect(1012, Backdrop.Top, 9, Backdrop.Height, Palette.Cream.Fade(0.75f), 4, 2);
    });

    /// <summary>The driver's lever from close by, and the three grey hairs on it.</summary>
    public static SKImage Lever() => PropArt.CloseView(24, Panelling, s =>
    {
        // Its plate, with a notch for every speed.
        s.Oval(300, 590, 250, 190, WoodShade.To(SKColors.Black, 0.4f), 10);
        s.Oval(300, 580, 240, 180, Brass.To(WoodShade, 0.45f));
        s.Oval(300, 574, 226, 168, Brass.To(WoodShade, 0.2f));
        for (var i = 0; i < 9; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.PI * (1.12f + i * 0.095f));
            s.Line(300 + cos * 186, 574 + sin * 136, 300 + cos * 210, 574 + sin * 154, 7, WoodShade);
        }

        var form = new Form(s, 1);
        using (var arm = Taper.Line(t => 58 - 14 * t, new(300, 560), new(306, 440), new(290, 300)))
            form.Fill(arm, Brass, WoodShade, 16, 5, 8);
        using (var collar = Shapes.Box(252, 322, 84, 34, 12))
            form.Fill(collar, Brass.To(Palette.Cream, 0.3f), WoodShade, 10, 4, 5);
        using var knob = Shapes.Curve(true, new(290, 120), new(372, 150), new(402, 226), new(372, 300), new(292, 330), new(212, 300),
            new(180, 226), new(210, 150));
        form.Fill(knob, WoodShade.To(Wood, 0.35f), WoodShade.To(SKColors.Black, 0.5f), 44, 8, 22);
        s.Oval(340, 178, 32, 18, Palette.Paper.Fade(0.5f), 9);
        foreach (var hair in new SKPoint[][]
        {
            [new(196, 222), new(232, 198), new(276, 202), new(312, 184)], [new(236, 280), new(284, 262), new(326, 276), new(378, 254)],
            [new(330, 136), new(354, 164), new(356, 200), new(384, 224)]
        })
        {
            using var shadow = Taper.Line(t => 2 + 4 * MathF.Sin(t * MathF.PI), [.. hair.Select(point => point + new SKPoint(2, 6))]);
            s.Fill(shadow, SKColors.Black.Fade(0.5f), 2);
            using var strand = Taper.Line(t => 1 + 4.5f * MathF.Sin(t * MathF.PI), hair);
            s.Fill(strand, Palette.Mist.To(SKColors.White, 0.6f));
        }
    });

    /// <summary>The bell over the driver's seat and the cord that rings it.</summary>
    /// <param name="rings">Whether the bell swings. The cord never does: the bell rings by itself.</param>
    public static SKImage Cord(bool rings) => PropArt.CloseView(25, Panelling, s =>
    {
        var form = new Form(s, 1);
        s.Line(60, 116, 540, 116, 18, WoodShade);
        s.Line(60, 111, 540, 111, 4, Palette.Cream.Fade(0.4f), 1);
        s.Canvas.Save();
        s.Canvas.RotateDegrees(rings ? 17 : 0, 200, 116);
        s.Canvas.Translate(-10, 8);
        s.Canvas.Scale(0.92f);
        s.Line(230, 110, 230, 170, 16, Brass.To(WoodShade, 0.4f));
        s.Oval(230, 330, 22, 24, WoodShade.To(Brass, 0.3f));
        using (var bell = Shapes.Curve(true, new(230, 150), new(282, 168), new(306, 226), new(318, 284), new(344, 318), new(230, 332),
            new(116, 318), new(142, 284), new(154, 226), new(178, 168)))
            form.Fill(bell, Brass.To(Palette.Cream, 0.12f), WoodShade.To(Brass, 0.2f), 44, 8, 22);
        s.Oval(270, 214, 12, 34, Palette.Paper.Fade(0.55f), 7);
        s.Canvas.Restore();
        for (var i = 0; rings && i < 6; i++)
        {
            using var sound = new SKPathBuilder();
            var radius = 130 + i / 2 * 26;
            sound.AddArc(new SKRect(212 - radius, 250 - radius, 212 + radius, 250 + radius), i % 2 == 0 ? -14 : 150, 44);
            using var line = sound.Detach();
            s.Stroke(line, 8 - i, Palette.Cream.Fade(0.9f - i * 0.11f), 1);
        }

        using var cord = Taper.Line(_ => 15, new(410, 112), new(410, 300), new(410, 396));
        form.Fill(cord, SKColor.Parse("#C9573E"), BodyShade, 5, 2, 3);
        for (var y = 126; y < 390; y += 17)
            s.Line(404, y + 7, 416, y, 3, BodyShade.Fade(0.8f));
        using var grip = Shapes.Curve(true, new(410, 380), new(436, 394), new(442, 436), new(430, 480), new(410, 490), new(390, 480),
            new(378, 436), new(384, 394));
        form.Fill(grip, Wood.To(Palette.Cream, 0.3f), WoodShade, 18, 5, 9);
    });

    /// <summary>A word in the middle of a sign, standing on <paramref name="y"/>.</summary>
    public static void Letters(Sheet s, string text, float x, float y, float size, SKColor color)
    {
        using var block = new TextBlock(text, new TextStyle(size) { Color = color, Bold = true, Markup = false, LineHeight = 1 });
        block.Draw(s.Canvas, x - block.Size.Width / 2, y - size * 0.88f);
    }
}
