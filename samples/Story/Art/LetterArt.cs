using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>The letter to the last light on Lantern Hill.</summary>
internal static class LetterArt
{
    /// <summary>Held in the reader's hand, 840×1740, with its middle at (330, 240). Against the light the paper glows.</summary>
    public static SKImage Held(bool againstLight)
    {
        using var s = new Sheet(840, 1740, 51);
        if (againstLight)
            s.Glow(330, 220, 330, Palette.Amber, 1, 0.9f);
        var thumb = new SKPoint(496, 378);
        HoldingHand.Reader.DrawPalm(s, thumb);
        s.Canvas.Save();
        s.Canvas.Translate(20, 20);
        Envelope(s, againstLight);
        s.Canvas.Restore();
        HoldingHand.Reader.DrawThumb(s, thumb);
        return s.Snapshot();
    }

    /// <summary>Where it was found: on the tram's bench, against the reader's knee.</summary>
    public static SKImage Found() => Backdrop.Draw(65, s =>
    {
        var form = new Form(s, -1);
        DrawBench(form);
        DrawReader(form);

        // It lies flat, a little askew.
        s.Canvas.Save();
        s.Canvas.Concat(new SKMatrix(0.98f, -0.34f, 190, 0.10f, 0.66f, 812, 0, 0, 1));
        FromAfar(s);
        s.Canvas.Restore();
        s.Glow(480, 950, 420, Palette.Cream, 0.35f, 0.6f);
    });

    private static void DrawBench(Form form)
    {
        const float back = 566, front = 1290;
        var s = form.Sheet;
        SKColor cloth = SKColor.Parse("#3F7470"), dark = SKColor.Parse("#1F4145"), wood = SKColor.Parse("#3E2426");
        s.Cover(wood, wood, wood.To(SKColors.Black, 0.5f));
        for (var x = -330; x < Backdrop.Right; x += 420)
        {
            using var cushion = Shapes.Box(x, -200, 404, 760, 60);
            form.Fill(cushion, cloth, dark, 40, 6, 26);
        }
        s.Rect(Backdrop.Left, 520, Backdrop.Width, 90, dark.To(SKColors.Black, 0.5f), 0, 22);

        // Worn where people sit, with seams that run towards the eye.
        s.Rect(Backdrop.Left, back, Backdrop.Width, front - back, 0, dark, cloth.To(dark, 0.3f), cloth, cloth.To(Palette.Cream, 0.12f));
        for (var x = -150f; x < 1260; x += 280)
        {
            var end = 540 + (x - 540) * 1.5f;
            s.Line(x, back, end, front, 11, dark.Fade(0.8f), 3);
            s.Line(x + 9, back, end + 9, front, 3, Palette.Cream.Fade(0.22f), 1);
        }
        for (var i = 0; i < 900; i++)
        {
            float x = s.Between(Backdrop.Left, Backdrop.Right), y = s.Between(back + 10, front - 10);
            s.Line(x, y, x + s.Between(-3, 3), y + 7, 1.6f, (i % 2 == 0 ? Palette.Cream : dark).Fade(0.13f));
        }
        s.Rect(Backdrop.Left, front - 14, Backdrop.Width, 96, 40,
            cloth.To(Palette.Cream, 0.2f), cloth.To(dark, 0.5f), dark.To(SKColors.Black, 0.4f));
        s.Glow(420, 900, 760, Palette.Cream, 0.5f, 0.6f);
    }

    /// <summary>A wet coat, and a hand on the knee that has stopped the letter.</summary>
    private static void DrawReader(Form form)
    {
        var (s, hand) = (form.Sheet, HoldingHand.Reader);
        var (coat, shade) = (hand.Sleeve, hand.SleeveShade);
        using (var shadow = Shapes.Curve(true, new(640, 900), new(1000, 760), new(1300, 900), new(1300, 1420), new(700, 1420)))
            s.Fill(shadow, SKColors.Black.Fade(0.5f), 36);
        using (var body = Shapes.Curve(true, new(960, -340), new(1400, -340), new(1400, 1100), new(900, 980), new(880, 640), new(930, 200)))
            form.Fill(body, coat.To(Palette.Night, 0.2f), shade, 50, 8, 30);
        using (var leg = Shapes.Curve(true, new(900, 800), new(1120, 760), new(1330, 880), new(1330, 2300), new(730, 2300), new(690, 1500),
            new(676, 1180), new(740, 920)))
        {
            form.Fill(leg, coat, shade, 64, 9, 40);
            form.Inside(leg, () =>
            {
                foreach (var (x, y, length) in new[] { (800f, 900f, 240f), (900, 1000, 300), (760, 1240, 200), (980, 880, 260) })
                {
                    using var fold = Taper.Line(t => 16 * MathF.Sin(t * MathF.PI),
                        new(x, y), new(x + 40, y + length * 0.5f), new(x + 10, y + length));
                    s.Fill(fold, shade.Fade(0.55f), 9);
                }
                for (var i = 0; i < 90; i++)
                {
                    var (at, size) = (new SKPoint(s.Between(690, 1240), s.Between(790, 1700)), s.Between(2.5f, 7));
                    s.Oval(at.X, at.Y, size, size * 1.2f, Palette.Mist.Fade(0.4f));
                    s.Oval(at.X - size * 0.3f, at.Y - size * 0.4f, size * 0.35f, size * 0.35f, SKColors.White.Fade(0.8f));
                }
            });
        }

        var wrist = new SKPoint(1000, 850);
        s.Canvas.Save();
        s.Canvas.RotateDegrees(34, wrist.X, wrist.Y);
        s.Oval(990, 970, 110, 150, shade.Fade(0.5f), 24);
        Hand.DrawRelaxed(form, wrist, -1, hand.Skin, hand.Shade, 2);
        using (var cuff = Shapes.Box(932, 800, 136, 84, 26))
            hand.Fill(form, cuff, wrist, 0);
        using (var sleeve = Taper.Line(t => 250 - 80 * t, new(1130, 280), new(1040, 520), new(1000, 826)))
            form.Fill(sleeve, coat, shade, 40, 8, 24);
        s.Canvas.Restore();
    }

    /// <summary>With an address that can't be read from where we are.</summary>
    public static void FromAfar(Sheet s)
    {
        Envelope(s, againstLight: false);
        for (var i = 0; i < 3; i++)
        {
            using var line = Scribble(s, 190 + i * 16, 284 + i * 32, 200 - i * 32);
            s.Stroke(line, 3, SKColor.Parse("#594040"), 1);
        }
    }

    /// <summary>620×440, the paper from (50, 46) to (570, 386).</summary>
    private static void Envelope(Sheet s, bool againstLight)
    {
        s.Rect(58, 62, 520, 340, SKColors.Black.Fade(0.4f), 16, 14);
        s.Rect(50, 46, 520, 340, 12, againstLight
            ? [Palette.Cream.To(SKColors.White, 0.4f), Palette.Amber.To(Palette.Cream, 0.45f)]
            : [Palette.Paper, Palette.Paper.To(Palette.Cream, 0.45f)]);
        if (againstLight)
            s.Glow(310, 124, 250, SKColors.White, 1, 0.31f);
        using var flap = Shapes.Curve(false, new(54, 54), new(180, 144), new(310, 206), new(440, 144), new(566, 54));
        s.Stroke(flap, 5, Palette.Rose.To(Palette.Ink, 0.25f).Fade(againstLight ? 0.25f : 0.6f));
        foreach (var (from, to) in new[] { (54f, 240f), (566, 380) })
            s.Line(from, 380, to, 210, 3, Palette.Rose.To(Palette.Ink, 0.25f).Fade(0.35f));
        s.Oval(310, 210, 42, 40, Palette.Ember.To(Palette.Ink, 0.18f));
        s.Oval(310, 207, 33, 31, Palette.Ember);
        s.Lantern(310, 206, 30, Palette.Cream, 0.2f, hangs: false);
    }

    private static SKPath Scribble(Sheet s, float x, float y, float width)
    {
        var points = new List<SKPoint>();
        for (var at = 0f; at < width; at += s.Between(9, 17))
            points.Add(new SKPoint(x + at, y + (s.Random.Next(7) == 0 ? -20 : s.Between(-8, 7))));
        return Shapes.Curve(false, [.. points]);
    }
}
