using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>A grey cat with one white paw, and the basket it has slept in.</summary>
internal static class CatArt
{
    private static readonly SKColor Fur = SKColor.Parse("#8C93A0"), Shade = SKColor.Parse("#505968"), Stripe = SKColor.Parse("#626B7A"),
        White = SKColor.Parse("#F4EDE2"), Nose = SKColor.Parse("#D98F8A"),
        Wicker = SKColor.Parse("#B98149"), WickerShade = SKColor.Parse("#6E4630");

    /// <summary>Curled up, 620×360, lit from behind.</summary>
    /// <param name="watching">Whether one eye is open.</param>
    public static SKImage Curled(bool watching)
    {
        using var s = new Sheet(620, 360, 61);
        s.Oval(310, 330, 270, 18, SKColors.Black.Fade(0.35f), 9);
        var form = new Form(s, -1);
        void Fill(SKColor color, float shade, params SKPoint[] points)
        {
            using var shape = Shapes.Curve(true, points);
            form.Fill(shape, color, Shade, shade, 5, 14);
        }

        using (var body = Shapes.Curve(true, new(96, 318), new(70, 250), new(110, 160), new(210, 92), new(340, 72), new(460, 100),
            new(548, 180), new(566, 270), new(530, 326), new(320, 340)))
        {
            form.Fill(body, Fur, Shade, 34, 7, 22);
            form.Inside(body, () =>
            {
                for (var i = 0; i < 7; i++)
                {
                    using var stripe = Shapes.Curve(false, new(262 + i * 42, 50), new(276 + i * 44, 130), new(262 + i * 48, 196 - i * 4));
                    s.Stroke(stripe, 13, Stripe.Fade(0.75f), 4);
                }
            });
        }

        // The tail comes round to the front and ends under the chin.
        using (var tail = Shapes.Curve(false, new(552, 250), new(520, 312), new(400, 322), new(286, 312), new(226, 300)))
        {
            s.Stroke(tail, 52, Shade, 2);
            s.Stroke(tail, 44, Fur.To(Shade, 0.12f), 1);
            for (var i = 0; i < 4; i++)
                s.Line(330 + i * 52, 296, 318 + i * 54, 338, 11, Stripe.Fade(0.8f), 3);
        }
        s.Oval(236, 312, 40, 20, White, 1);

        Fill(Fur.To(Shade, 0.1f), 10, new(112, 178), new(96, 92), new(168, 140));
        Fill(Fur, 10, new(208, 136), new(262, 84), new(262, 178));
        Fill(Nose.To(Shade, 0.35f), 0, new(120, 160), new(112, 118), new(150, 144));
        Fill(Nose.To(Shade, 0.2f), 0, new(222, 142), new(248, 114), new(248, 164));
        Fill(Fur, 20, new(90, 236), new(104, 164), new(182, 132), new(262, 166), new(280, 240), new(240, 300), new(180, 312),
            new(118, 292));
        foreach (var x in new[] { 160, 184, 208 })
            s.Line(x, 142, x + (184 - x) * 0.15f, 172, 9, Stripe.Fade(0.85f), 2);
        Fill(White, 4, new(146, 262), new(182, 248), new(220, 262), new(208, 298), new(160, 298));

        var lash = Shade.To(SKColors.Black, 0.4f);
        using (var closed = Shapes.Curve(false, new(116, 226), new(136, 238), new(158, 228)))
            s.Stroke(closed, 6, lash);
        if (watching)
        {
            s.Oval(228, 226, 23, 18, lash);
            s.Oval(228, 226, 19, 14, Palette.Amber);
            s.Oval(226, 226, 5, 13, lash);
            s.Oval(221, 220, 4, 4, SKColors.White);
        }
        else
        {
            using var other = Shapes.Curve(false, new(206, 228), new(228, 238), new(250, 226));
            s.Stroke(other, 6, lash);
        }
        using (var nose = Shapes.Curve(true, new(172, 256), new(194, 256), new(183, 268)))
            s.Fill(nose, Nose);
        using (var mouth = Shapes.Curve(false, new(166, 276), new(176, 280), new(183, 270), new(190, 280), new(200, 276)))
            s.Stroke(mouth, 3.5f, lash.Fade(0.8f));
        foreach (var (x, side) in new[] { (150f, -1), (216f, 1) })
            for (var i = 0; i < 3; i++)
                s.Line(x, 270 + i * 6, x + side * 74, 256 + i * 15, 2, White.Fade(0.7f));
        return s.Snapshot();
    }

    /// <summary>A paw print.</summary>
    public static void Print(Sheet s, float x, float y, float size, SKColor color)
    {
        s.Oval(x, y, size, size * 0.62f, color);
        foreach (var toe in new[] { -1.1f, -0.4f, 0.4f, 1.1f })
            s.Oval(x + toe * size, y - size * (1.15f - toe * toe * 0.3f), size * 0.34f, size * 0.3f, color);
    }

    /// <summary>The cat's signature, a paw print, 90×80.</summary>
    public static SKImage Signature()
    {
        using var s = new Sheet(90, 80);
        Print(s, 45, 52, 27, Palette.Ink.Fade(0.8f));
        return s.Snapshot();
    }

    /// <summary>The outline of a cat that looks ahead, sitting on <paramref name="foot"/>.</summary>
    public static void Sitting(Sheet s, SKPoint foot, float height, SKColor color)
    {
        SKPoint At(float right, float up) => new(foot.X + height * right, foot.Y - height * up);
        using var body = Shapes.Curve(true, At(-0.30f, 0), At(-0.27f, 0.34f), At(-0.15f, 0.60f), At(0.15f, 0.60f), At(0.27f, 0.34f),
            At(0.30f, 0));
        using var head = Shapes.Curve(true, At(-0.24f, 0.74f), At(-0.17f, 0.89f), At(0, 0.92f), At(0.17f, 0.89f), At(0.24f, 0.74f),
            At(0.12f, 0.57f), At(-0.12f, 0.57f));
        using var ears = Shapes.Polygon(At(-0.23f, 0.74f), At(-0.22f, 1.05f), At(-0.04f, 0.89f), At(0.04f, 0.89f), At(0.22f, 1.05f),
            At(0.23f, 0.74f));
        foreach (var part in new[] { body, head, ears })
            s.Fill(part, color);
    }

    /// <summary>A wicker basket, 560×430. The blanket in it has been slept on.</summary>
    public static SKImage Basket()
    {
        using var s = new Sheet(560, 430, 62);
        s.Oval(280, 404, 226, 18, SKColors.Black.Fade(0.35f), 9);
        using var handle = Shapes.Curve(false, new(76, 226), new(110, 84), new(280, 34), new(450, 84), new(484, 226));
        s.Stroke(handle, 26, WickerShade);
        s.Stroke(handle, 18, Wicker);
        for (var i = 0; i < 15; i++)
        {
            var turn = MathF.PI * (0.07f + i * 0.0615f);
            float x = 280 - 204 * MathF.Cos(turn), y = 214 - 178 * MathF.Sin(turn);
            s.Line(x - 7, y - 9, x + 7, y + 9, 5, WickerShade.Fade(0.75f));
        }

        s.Oval(280, 222, 218, 48, WickerShade.To(SKColors.Black, 0.3f));
        using (var blanket = Shapes.Curve(true, new(72, 224), new(110, 184), new(190, 178), new(280, 206), new(370, 178), new(452, 186),
            new(488, 226), new(430, 262), new(130, 262)))
        {
            var form = new Form(s, 1);
            form.Fill(blanket, Palette.Rose.To(Palette.Ember, 0.25f), Palette.Ember.To(Palette.Ink, 0.45f), 18, 4, 12);
            form.Inside(blanket, () =>
            {
                for (var i = 0; i < 9; i++)
                    s.Line(90 + i * 50, 160, 70 + i * 52, 280, 6, Palette.Paper.Fade(0.4f));
                s.Oval(280, 226, 118, 22, Palette.Ember.To(Palette.Ink, 0.6f).Fade(0.75f), 9);
            });
        }

        using var side = Shapes.Curve(true, new(58, 232), new(160, 268), new(280, 276), new(400, 268), new(502, 232), new(474, 330),
            new(438, 398), new(280, 412), new(122, 398), new(86, 330));
        new Form(s, 1).Fill(side, Wicker, WickerShade, 40, 5, 24);
        s.Canvas.Save();
        s.Canvas.ClipPath(side, SKClipOperation.Intersect, true);
        for (var row = 0; row < 8; row++)
            for (var i = 0; i < 18; i++)
            {
                float x = 44 + i * 28 + row % 2 * 14, y = 254 + row * 21 + 14 * MathF.Sin((x - 40) / 480 * MathF.PI);
                s.Rect(x, y, 22, 11, Wicker.To(Palette.Cream, 0.34f).Fade(0.75f), 5);
                s.Rect(x, y + 11, 22, 4, WickerShade.Fade(0.55f), 2);
            }
        s.Canvas.Restore();
        using var rim = Shapes.Curve(false, new(56, 232), new(160, 266), new(280, 274), new(400, 266), new(504, 232));
        s.Stroke(rim, 22, WickerShade);
        s.Stroke(rim, 14, Wicker.To(Palette.Cream, 0.25f));
        return s.Snapshot();
    }
}
