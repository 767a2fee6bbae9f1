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
    /// <param name="flat">Its height as a share of what it is from above.</param>
    public static void Print(Sheet s, float x, float y, float size, SKColor color, float flat = 1)
    {
        s.Oval(x, y, size, size * 0.62f * flat, color);
        foreach (var toe in new[] { -1.1f, -0.4f, 0.4f, 1.1f })
            s.Oval(x + toe * size, y - size * (1.15f - toe * toe * 0.3f) * flat, size * 0.34f, size * 0.3f * flat, color);
    }

    /// <summary>The cat's signature, a paw print, 90×80.</summary>
    public static SKImage Signature()
    {
        using var s = new Sheet(90, 80);
        Print(s, 45, 52, 27, Palette.Ink.Fade(0.8f));
        return s.Snapshot();
    }

    /// <summary>On the driver's seat, in a driver's cap, with the white paw on the lever. The light is behind it.</summary>
    public static void Driving(Sheet s, SKPoint seat)
    {
        const float height = 250;
        SKPoint At(float right, float up) => new(seat.X + height * right, seat.Y - height * up);
        var form = new Form(s, 1);
        var (fur, dark) = (Fur.To(Palette.Ink, 0.3f), Shade.To(Palette.Ink, 0.5f));
        void Fill(SKColor color, SKColor shade, params SKPoint[] points)
        {
            using var shape = Shapes.Curve(true, points);
            form.Fill(shape, color, shade, 10, 3, 7);
        }

        Fill(fur, dark, At(-0.26f, 0.03f), At(-0.28f, 0.26f), At(-0.17f, 0.52f), At(0.17f, 0.52f), At(0.28f, 0.26f), At(0.26f, 0.03f));
        foreach (var (x, up) in new[] { (-0.24f, 0.12f), (-0.22f, 0.24f), (-0.18f, 0.36f) })
            foreach (var side in new[] { -1, 1 })
                s.Line(At(side * x, up).X, At(0, up).Y, At(side * x * 0.62f, up).X, At(0, up + 0.03f).Y, 7, dark.Fade(0.7f), 2);
        s.Line(At(0.21f, 0).X, At(0, 0.02f).Y, At(0.23f, 0.18f).X, At(0, 0.18f).Y, 8, Palette.Amber.To(Palette.Ink, 0.4f));
        s.Oval(At(0.23f, 0.2f).X, At(0, 0.2f).Y, 13, 13, Palette.Ink);
        Fill(fur, dark, At(0.04f, 0.34f), At(0.17f, 0.3f), At(0.22f, 0.26f), At(0.18f, 0.16f), At(0.02f, 0.18f));
        s.Oval(At(0.21f, 0.235f).X, At(0, 0.235f).Y, 19, 14, White, 0.6f);
        s.Oval(At(-0.12f, 0.05f).X, At(0, 0.05f).Y, 20, 13, fur.To(SKColors.White, 0.12f), 0.6f);

        foreach (var side in new[] { -1, 1 })
        {
            Fill(fur, dark, At(side * 0.25f, 0.66f), At(side * 0.27f, 0.98f), At(side * 0.06f, 0.82f));
            Fill(Nose.To(Shade, 0.35f), dark, At(side * 0.225f, 0.74f), At(side * 0.24f, 0.9f), At(side * 0.13f, 0.8f));
        }
        Fill(fur, dark, At(-0.27f, 0.64f), At(-0.2f, 0.78f), At(0, 0.83f), At(0.2f, 0.78f), At(0.27f, 0.64f), At(0.17f, 0.48f),
            At(0, 0.44f), At(-0.17f, 0.48f));
        Fill(White.To(Palette.Ink, 0.1f), White.To(Palette.Ink, 0.4f), At(-0.1f, 0.54f), At(0, 0.58f), At(0.1f, 0.54f), At(0.06f, 0.46f),
            At(-0.06f, 0.46f));
        s.Oval(At(0, 0.565f).X, At(0, 0.565f).Y, 6, 4.5f, Nose);
        foreach (var side in new[] { -1, 1 })
        {
            var eye = At(side * 0.115f, 0.65f);
            s.Oval(eye.X, eye.Y, 15, 12.5f, Palette.Ink);
            s.Oval(eye.X, eye.Y, 12.5f, 10, Palette.Amber.To(Palette.Cream, 0.3f));
            s.Oval(eye.X, eye.Y, 3.5f, 9, Palette.Ink);
            s.Oval(eye.X + 4, eye.Y - 4, 2.5f, 2.5f, SKColors.White);
            for (var i = 0; i < 3; i++)
                s.Line(At(side * 0.08f, 0).X, At(0, 0.525f).Y + i * 3, At(side * 0.33f, 0).X, At(0, 0.56f).Y + i * 11, 1.6f,
                    White.Fade(0.8f));
        }

        var cap = Palette.Slate.To(Palette.Deep, 0.3f);
        Fill(cap, Palette.Night, At(-0.17f, 0.78f), At(-0.2f, 0.92f), At(-0.1f, 1.0f), At(0.08f, 1.02f), At(0.2f, 0.95f), At(0.18f, 0.79f));
        Fill(Palette.Ink, Palette.Night, At(-0.18f, 0.8f), At(0, 0.84f), At(0.19f, 0.8f), At(0.12f, 0.745f), At(-0.11f, 0.745f));
        s.Line(At(-0.17f, 0).X, At(0, 0.815f).Y, At(0.18f, 0).X, At(0, 0.815f).Y, 4, Palette.Amber);
        s.Oval(At(0, 0.9f).X, At(0, 0.9f).Y, 8, 8, Palette.Amber);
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
