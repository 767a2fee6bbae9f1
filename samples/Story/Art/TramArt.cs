using SkiaSharp;
using Storvane.Host;

namespace Storvane.Samples.Story;

/// <summary>The last tram, from outside and from inside.</summary>
internal static class TramArt
{
    public static readonly SKColor Wood = SKColor.Parse("#7A4630"), WoodShade = SKColor.Parse("#3E2426"), Brass = SKColor.Parse("#D9A24E");

    private static readonly SKColor Body = SKColor.Parse("#8E3B33"), BodyShade = SKColor.Parse("#5C2730");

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
        SKPoint At(float right, float up) => new(seat.X + right, seat.Y - up);
        void Fill(SKColor color, params SKPoint[] points)
        {
            using var shape = Shapes.Curve(true, points);
            s.Fill(shape, color);
        }
        Fill(Mira.Coat, At(-74, 0), At(-70, 70), At(-52, 104), At(-16, 118), At(16, 118), At(52, 104), At(70, 70), At(74, 0));
        Fill(Mira.HairShade, At(-38, 216), At(-50, 172), At(-48, 128), At(0, 122), At(48, 128), At(50, 172), At(38, 216));
        Fill(Mira.Skin, At(-30, 196), At(-33, 164), At(-20, 138), At(0, 130), At(20, 138), At(33, 164), At(30, 196));
        foreach (var side in new[] { -1, 1 })
            s.Oval(At(side * 14, 0).X, At(0, 168).Y, 3.5f, 5, Palette.Ink);
        using (var smile = Shapes.Curve(false, At(-10, 151), At(0, 146), At(10, 151)))
            s.Stroke(smile, 3, Palette.Ember.To(Palette.Ink, 0.4f));
        Fill(Palette.Paper, At(-36, 128), At(0, 132), At(36, 128), At(40, 108), At(0, 98), At(-40, 108));
        Fill(Mira.Coat, At(-46, 196), At(-54, 228), At(-28, 248), At(28, 248), At(54, 228), At(46, 196), At(0, 186));
        s.Line(At(-45, 208).X, At(0, 208).Y, At(45, 208).X, At(0, 208).Y, 4, Palette.Amber);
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
        // The dark under it, and the floor.
        s.Rect(Backdrop.Left, 1496, Backdrop.Width, 270, 0, WoodShade.To(SKColors.Black, 0.85f), WoodShade.To(SKColors.Black, 0.3f));
        for (var x = -60f; x < Backdrop.Right; x += 420)
            s.Rect(x, 1496, 30, 290, 4, Brass.To(WoodShade, 0.75f), Brass.To(WoodShade, 0.35f));
        s.Rect(Backdrop.Left, 1760, Backdrop.Width, 600, 0, Wood.To(WoodShade, 0.7f), Wood, Wood.To(Palette.Cream, 0.1f));
        for (var x = -14; x <= 14; x++)
            s.Line(540 + x * 96, 1760, 540 + x * 150, Backdrop.Bottom, 4, WoodShade.Fade(0.8f));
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

    /// <summary>Its side at the stop, with the doors open and nobody in it.</summary>
    public static SKImage Side() => Backdrop.Draw(26, s =>
    {
        const float left = 300, right = 740, top = 330, step = 1540;
        s.Cover(Palette.Night, Palette.Deep, Palette.Night);
        s.Rect(Backdrop.Left, 1560, Backdrop.Width, 700, 0, Palette.Deep.To(Palette.Amber, 0.2f), Palette.Night,
            Palette.Night.To(SKColors.Black, 0.3f));
        s.Rect(Backdrop.Left, 1500, Backdrop.Width, 130, 30, BodyShade.To(SKColors.Black, 0.5f), SKColors.Black);
        s.Rect(Backdrop.Left, 130, Backdrop.Width, 130, 40, BodyShade.To(Palette.Mist, 0.25f), BodyShade);
        s.Rect(Backdrop.Left, 226, Backdrop.Width, 1300, 0, BodyShade, Body, Body.To(Palette.Ember, 0.25f), Body, BodyShade);
        s.Rect(Backdrop.Left, 222, Backdrop.Width, 10, Brass.To(BodyShade, 0.3f));
        s.Rect(Backdrop.Left, 1090, Backdrop.Width, 74, 0, Palette.Cream, Palette.Amber.To(Palette.Cream, 0.4f));
        for (var x = Backdrop.Left; x < Backdrop.Right; x += 60)
            s.Oval(x, 1054, 5, 5, BodyShade.Fade(0.7f));

        // Windows, with the backs of the seats behind them.
        foreach (var x in new[] { -190f, 820 })
        {
            s.Rect(x - 16, 344, 432, 652, 46, Brass, Brass.To(WoodShade, 0.6f));
            using var pane = Shapes.Box(x, 360, 400, 620, 34);
            s.Fill(pane, 0, Palette.Cream.To(SKColors.White, 0.35f), Palette.Cream, Palette.Amber);
            s.Canvas.Save();
            s.Canvas.ClipPath(pane, SKClipOperation.Intersect, true);
            foreach (var seat in new[] { 20f, 218 })
                s.Rect(x + seat, 800, 166, 300, 34, SKColor.Parse("#3F7470"), SKColor.Parse("#2A5656"));
            s.Rect(x, 420, 400, 10, Brass.To(WoodShade, 0.4f));
            using var shine = Shapes.Polygon(new(x + 60, 360), new(x + 140, 360), new(x + 40, 980), new(x - 40, 980));
            s.Fill(shine, SKColors.White.Fade(0.22f), 4);
            for (var i = 0; i < 60; i++)
                s.Oval(x + s.Between(6, 394), s.Between(370, 970), s.Between(1.5f, 4), s.Between(2, 6),
                    SKColors.White.Fade(s.Between(0.2f, 0.6f)));
            s.Canvas.Restore();
        }

        // The doorway, and the room behind it.
        s.Rect(left - 26, top - 26, right - left + 52, step - top + 26, 30, Brass.To(BodyShade, 0.4f), BodyShade);
        using (var doorway = Shapes.Box(left, top, right - left, step - top, 14))
        {
            s.Fill(doorway, 0, Palette.Cream.To(Wood, 0.25f), Wood.To(Palette.Cream, 0.5f), Wood.To(Palette.Amber, 0.25f),
                WoodShade.To(Wood, 0.6f));
            s.Canvas.Save();
            s.Canvas.ClipPath(doorway, SKClipOperation.Intersect, true);
            s.Rect(left + 78, 520, 284, 430, 26, Brass, Brass.To(WoodShade, 0.4f));
            s.Rect(left + 92, 534, 256, 402, 18, Palette.Night, Palette.Deep, Palette.Slate);
            foreach (var (x, y, size) in new[] { (440f, 800f, 44f), (520, 850, 30), (610, 780, 54) })
                s.Glow(x, y, size, Palette.Amber, 0.8f);
            s.Rect(left, 1060, right - left, 160, 30, SKColor.Parse("#4A807A"), SKColor.Parse("#2F5A5C"));
            s.Rect(left, 1200, right - left, 90, 20, SKColor.Parse("#4A807A"), SKColor.Parse("#24494B"));
            s.Rect(left, 1290, right - left, 90, 0, WoodShade.To(SKColors.Black, 0.4f), WoodShade);
            s.Rect(left, 1380, right - left, 170, 0, Wood.To(Palette.Amber, 0.35f), Wood);
            s.Oval(520, 392, 66, 30, SKColors.White.To(Palette.Cream, 0.4f));
            s.Glow(520, 400, 620, Palette.Cream, 0.9f);
            s.Rect(600, top, 20, step - top, 8, Brass.To(SKColors.White, 0.4f), Brass);
            s.Canvas.Restore();
        }
        // Both doors, folded back.
        foreach (var (x, turn) in new[] { (left, 1), (right, -1) })
        {
            using var leaf = Shapes.Polygon(new(x, top), new(x + turn * 66, top + 22), new(x + turn * 66, step + 26), new(x, step));
            new Form(s, turn).Fill(leaf, Body, BodyShade, 12, 4, 8);
            using var glass = Shapes.Polygon(new(x + turn * 14, top + 44), new(x + turn * 52, top + 58), new(x + turn * 52, 1010),
                new(x + turn * 14, 990));
            s.Fill(glass, 0, Palette.Cream, Palette.Amber.To(Palette.Cream, 0.3f));
        }
        s.Rect(left - 30, step - 4, right - left + 60, 40, 8, Brass.To(Palette.Cream, 0.4f), WoodShade);
        s.Rect(330, 238, 380, 58, Palette.Ink, 12);
        Letters(s, "LANTERN HILL", 520, 279, 36, Palette.Cream);

        // Its light on the wet stones.
        using (var light = Shapes.Polygon(new(left, 1580), new(right, 1580), new(right + 260, Backdrop.Bottom),
            new(left - 260, Backdrop.Bottom)))
            s.Fill(light, 26, Palette.Cream.Fade(0.8f), Palette.Amber.Fade(0.25f), Palette.Amber.Fade(0));
        s.Glow(520, 900, 900, Palette.Amber, 0.35f);
    });

    /// <summary>A word in the middle of a sign, standing on <paramref name="y"/>.</summary>
    public static void Letters(Sheet s, string text, float x, float y, float size, SKColor color)
    {
        using var block = new TextBlock(text, new TextStyle(size) { Color = color, Bold = true, Markup = false, LineHeight = 1 });
        block.Draw(s.Canvas, x - block.Size.Width / 2, y - size * 0.88f);
    }
}
