using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>The harbour street at night, in the rain: sky and sea, the houses with their lit windows, the stop in front.</summary>
internal static class StreetArt
{
    private const float Horizon = 880;
    private static readonly SKPoint Vanish = new(560, Horizon);

    public static SKImage Far() => Backdrop.Draw(11, s =>
    {
        s.Cover(Palette.Night.To(SKColors.Black, 0.25f), Palette.Night, Palette.Deep, Palette.Slate.To(Palette.Rose, 0.14f), Palette.Slate);
        for (var i = 0; i < 16; i++)
        {
            var y = s.Between(-200, Horizon - 160);
            s.Oval(s.Between(Backdrop.Left, Backdrop.Right), y, s.Between(160, 420), s.Between(30, 80),
                Palette.Deep.To(Palette.Mist, 0.12f + y / Horizon * 0.2f).Fade(0.30f), 42);
        }
        s.Glow(Vanish.X, Horizon, 620, Palette.Amber, 0.34f, 0.5f);

        // The harbour: cranes and masts against the haze, their lamps in the water.
        for (var i = 0; i < 9; i++)
        {
            var x = -120 + i * 160 + s.Between(-40, 40);
            var height = s.Between(90, 260);
            var color = Palette.Deep.To(Palette.Slate, 0.4f);
            s.Line(x, Horizon, x, Horizon - height, 7, color);
            s.Line(x - 40, Horizon - height * 0.82f, x + height * 0.6f, Horizon - height * 1.02f, 5, color);
            s.Line(x + height * 0.55f, Horizon - height, x + height * 0.55f, Horizon - height * 0.6f, 2, color);
            s.Glow(x, Horizon - height, 26, i % 3 == 0 ? Palette.Ember : Palette.Cream, 0.9f);
        }
        s.Haze(Horizon - 240, Horizon + 120, Palette.Mist, 0.34f);
    });

    public static SKImage Middle() => Backdrop.Draw(12, s =>
    {
        // Two rows of houses that run towards one point.
        for (var i = 5; i >= 0; i--)
        {
            House(s, left: true, i);
            House(s, left: false, i);
        }
        Wires(s);
        using var pavement = Shapes.Polygon(Vanish, new(Vanish.X + 1700, Horizon + 1341), new(Vanish.X - 1700, Horizon + 1341));
        s.Fill(pavement, 0, Palette.Slate.To(Palette.Cream, 0.4f), Palette.Slate.To(Palette.Ink, 0.4f), Palette.Night, Palette.Night);
        using var road = Shapes.Polygon(Vanish, new(Vanish.X + 1120, Backdrop.Bottom), new(Vanish.X - 1120, Backdrop.Bottom));
        s.Fill(road, 0, Palette.Slate.To(Palette.Amber, 0.34f), Palette.Slate.To(Palette.Deep, 0.5f),
            Palette.Deep, Palette.Night.To(SKColors.Black, 0.2f));
        Reflections(s);
        foreach (var side in new[] { -1, 1 })
        {
            using var rail = Shapes.Polygon(new(Vanish.X + side * 12, Horizon + 30), new(Vanish.X + side * 14, Horizon + 30),
                new(Vanish.X + side * 424 + 14, Backdrop.Bottom), new(Vanish.X + side * 424 - 14, Backdrop.Bottom));
            s.Fill(rail, 0, Palette.Cream, Palette.Mist.Fade(0.8f), Palette.Slate);
        }
        s.Haze(Horizon - 180, Horizon + 190, Palette.Mist.To(Palette.Cream, 0.3f), 0.38f);
    });

    public static SKImage Near() => Backdrop.Draw(13, s =>
    {
        // The pavement, the post of the stop and its lamp.
        using var kerb = Shapes.Curve(true,
            new(-400, 1475), new(60, 1478), new(330, 1610), new(470, 1830), new(540, 2400), new(-400, 2500));
        s.Canvas.Save();
        s.Canvas.Translate(8, 14);
        s.Fill(kerb, Palette.Night.To(SKColors.Black, 0.5f));
        s.Canvas.Restore();
        s.Fill(kerb, 0, Palette.Deep.To(Palette.Amber, 0.3f), Palette.Night.To(Palette.Deep, 0.4f), Palette.Night.To(SKColors.Black, 0.2f));
        s.Stroke(kerb, 4, Palette.Cream.Fade(0.28f));
        s.Glow(118, 1600, 420, Palette.Amber, 0.55f, 0.3f);
        Lamp(s, 118, 360, 1590);
        s.Rect(66, 720, 104, 300, Palette.Ink, 12);
        s.Rect(74, 728, 88, 284, Palette.Paper.To(Palette.Amber, 0.25f), 8);
        s.Rect(74, 728, 88, 62, Palette.Ember, 8);
        s.Oval(118, 759, 19, 19, Palette.Paper);
        for (var i = 0; i < 9; i++)
            s.Rect(88, 812 + i * 20, i == 8 ? 30 : s.Between(40, 60), 5, Palette.Slate.Fade(0.8f), 2);
        s.Glow(118, 380, 520, Palette.Amber, 0.5f);
    });

    /// <summary>The whole harbour at the stop, seen from behind. Everybody holds something wrapped in paper behind their back.</summary>
    public static SKImage Crowd() => Backdrop.Draw(14, s =>
    {
        SKColor brown = SKColor.Parse("#7A4A32"), grey = SKColor.Parse("#A9A7A5");
        (float X, float Y, float Size, SKColor Coat, SKColor Hair, Headwear Wears)[] people =
        [
            (372, 884, 19, Palette.Rose, Palette.Ink, Headwear.Nothing), (452, 890, 20, Palette.Amber, brown, Headwear.Hat),
            (664, 882, 20, Palette.Leaf, grey, Headwear.Nothing), (748, 890, 21, Palette.Mist, Palette.Ink, Headwear.Bun),
            (520, 902, 30, Palette.Ember, grey, Headwear.Cap), (608, 886, 32, Palette.Slate, brown, Headwear.Bun),
            (186, 884, 38, Palette.Mist, brown, Headwear.Hat), (404, 922, 37, Palette.Leaf, Palette.Ink, Headwear.Nothing),
            (716, 912, 40, Palette.Rose, brown, Headwear.Scarf), (936, 880, 41, Palette.Amber, grey, Headwear.Nothing),
            (32, 900, 66, Palette.Ember, Palette.Ink, Headwear.Nothing), (290, 916, 64, Palette.Slate, grey, Headwear.Bun),
            (560, 1150, 50, Palette.Amber, brown, Headwear.Hat), (830, 908, 67, Palette.Leaf, Palette.Ink, Headwear.Cap),
            (1080, 930, 65, Palette.Rose, brown, Headwear.Scarf)
        ];
        foreach (var (x, y, size, coat, hair, wears) in people)
            Onlooker.Draw(s, new SKPoint(x, y), size, coat.To(Palette.Night, 0.42f), hair.To(Palette.Night, 0.3f), wears);
    });

    public static void Lamp(Sheet s, float x, float top, float foot)
    {
        s.Line(x, foot, x, top + 40, 15, Palette.Ink);
        s.Line(x - 4, foot, x - 4, top + 60, 3, Palette.Amber.Fade(0.55f));
        s.Rect(x - 26, foot - 46, 52, 50, Palette.Ink, 10);
        using var hood = Shapes.Polygon(new(x - 20, top - 42), new(x + 20, top - 42), new(x + 50, top), new(x - 50, top));
        s.Fill(hood, Palette.Ink);
        using var glass = Shapes.Polygon(new(x - 42, top), new(x + 42, top), new(x + 26, top + 72), new(x - 26, top + 72));
        s.Fill(glass, 0, Palette.Cream.To(SKColors.White, 0.5f), Palette.Cream, Palette.Amber);
        s.Glow(x, top + 34, 150, Palette.Cream, 1);
    }

    private static void House(Sheet s, bool left, int depth)
    {
        var side = left ? -1 : 1;
        var near = MathF.Pow(0.62f, depth);
        float Along(float k) => Vanish.X + side * (70 + 640 * k);
        float inner = Along(MathF.Pow(0.62f, depth + 1) * 0.98f), outer = Along(near);
        var height = (left ? 940 : 1060) * (1 + 0.18f * MathF.Sin(depth * 2.3f + side));
        float innerScale = (inner - Vanish.X) * side / 710, outerScale = (outer - Vanish.X) * side / 710;
        // All feet and all eaves lie on lines through the vanishing point.
        float InnerY(float up) => Horizon + innerScale * (560 * (1 - up) - height * up);
        float OuterY(float up) => Horizon + outerScale * (560 * (1 - up) - height * up);

        var color = Palette.Night.To(Palette.Slate, depth * 0.16f).To(Palette.Ember, left && depth % 2 == 0 ? 0.10f : 0.03f);
        using var wall = Shapes.Polygon(new(inner, InnerY(0)), new(inner, InnerY(1)), new(outer, OuterY(1)), new(outer, OuterY(0)));
        s.Fill(wall, 0, color.To(SKColors.Black, 0.15f), color, color.To(Palette.Amber, 0.16f));
        using var roof = Shapes.Polygon(
            new(inner - side * 8 * innerScale, InnerY(1) + 8 * innerScale),
            new(inner + side * 70 * innerScale, InnerY(1) - 170 * innerScale),
            new(outer + side * 70 * outerScale, OuterY(1) - 170 * outerScale),
            new(outer - side * 8 * outerScale, OuterY(1) + 8 * outerScale));
        s.Fill(roof, 0, color.To(Palette.Slate, 0.35f), color.To(SKColors.Black, 0.35f));
        s.Line(inner, InnerY(1), outer, OuterY(1), 5 * outerScale, Palette.Amber.Fade(0.25f));

        for (var row = 0; row < 4; row++)
            for (var column = 0; column < 3; column++)
            {
                if (s.Random.NextSingle() < 0.42f)
                    continue;
                var sill = 0.28f + row * 0.17f;
                Window(s, inner, outer, (column + 0.22f) / 3, (column + 0.74f) / 3, sill, sill + 0.105f, InnerY, OuterY);
            }
    }

    private static void Window(
        Sheet s, float inner, float outer, float from, float to, float low, float high,
        Func<float, float> innerY, Func<float, float> outerY)
    {
        SKPoint At(float along, float up) => new(inner + (outer - inner) * along, innerY(up) + (outerY(up) - innerY(up)) * along);
        using var pane = Shapes.Polygon(At(from, low), At(from, high), At(to, high), At(to, low));
        var warm = Palette.Amber.To(Palette.Cream, s.Random.NextSingle());
        s.Fill(pane, 0, warm.To(SKColors.White, 0.15f), warm, warm.To(Palette.Ember, 0.45f));
        var box = pane.Bounds;
        var middle = (from + to) / 2;
        s.Line(box.MidX, At(middle, high).Y, box.MidX, At(middle, low).Y, Math.Max(1, box.Width * 0.06f), Palette.Ink.Fade(0.7f));
        s.Glow(box.MidX, box.MidY, box.Height * 1.5f, Palette.Amber, 0.30f);
    }

    private static void Reflections(Sheet s)
    {
        for (var i = 0; i < 90; i++)
        {
            var down = MathF.Pow(s.Random.NextSingle(), 1.6f);
            var y = Horizon + 50 + down * 1100;
            var spread = 60 + down * 900;
            var x = Vanish.X + s.Between(-1, 1) * spread;
            var length = 14 + down * 150;
            s.Oval(x, y, 4 + down * s.Between(6, 22), length,
                (i % 5 == 0 ? Palette.Ember : Palette.Amber).Fade(s.Between(0.05f, 0.22f)), 5 + down * 12);
        }
        for (var i = 0; i < 26; i++)
        {
            var down = s.Random.NextSingle();
            s.Oval(Vanish.X + s.Between(-1, 1) * (100 + down * 800), Horizon + 90 + down * 1000,
                30 + down * 150, 3 + down * 12, Palette.Mist.Fade(0.13f), 4);
        }
    }

    private static void Wires(Sheet s)
    {
        foreach (var x in new[] { -260f, 180, 900, 1380 })
        {
            var sag = new SKPoint((x + Vanish.X) / 2, (Backdrop.Top + Horizon) / 2 - 20);
            using var wire = Shapes.Curve(false, new(x, Backdrop.Top), sag, new(Vanish.X, Horizon - 60));
            s.Stroke(wire, 3, Palette.Ink.Fade(0.75f));
        }
    }
}
