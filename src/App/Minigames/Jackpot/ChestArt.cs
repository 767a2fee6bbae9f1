/*
 * Paints the treasure chest, closed or open, as a picture of its own in the cabinet's colours.
 * Chest lays down the shadow, then the lid, the box and the lock, in that order, so the box's
 * upper band hides the lower edge of the lid or of the heaped coins. Lid, open lid and box share
 * Planks for the wood, and Band makes the metal straps.
 */
using SkiaSharp;
using Storvane.Studio;
using static Storvane.App.CabinetArt;

namespace Storvane.App;

/// <summary>The treasure of a win.</summary>
internal static class ChestArt
{
    /// <summary>440×400 units, on its ground.</summary>
    public static SKImage Chest(bool open)
    {
        using var s = new Sheet(660, 600, 21);
        s.Canvas.Scale(1.5f);
        s.Oval(220, 378, 196, 14, Palette.Ink.Fade(0.7f), 7);
        if (open)
            OpenLid(s);
        else
            Lid(s);
        Box(s);
        // The plate reaches 38 units up and down from this height. At 214 it spans 176 to 252 and
        // bridges the joint between lid and box; at 232 it starts at 194 and sits on the box
        // alone.
        Lock(s, open ? 232 : 214);
        return s.Snapshot();
    }

    private static void Box(Sheet s)
    {
        using var box = Shapes.Polygon(new(32, 208), new(408, 208), new(394, 380), new(46, 380));
        Planks(s, box, 208, 380, 3);
        // The closed lid has its straps at the same x positions, so that they seem to run on from
        // lid to box. The level band comes last and covers their upper ends.
        foreach (var x in new[] { 62f, 350 })
            Band(s, x, 204, 28, 178);
        Band(s, 26, 200, 388, 22);
    }

    private static void Lid(Sheet s)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(30, 206);
        builder.CubicTo(22, 120, 60, 62, 130, 58);
        builder.LineTo(310, 58);
        builder.CubicTo(380, 62, 418, 120, 410, 206);
        builder.Close();
        using var lid = builder.Detach();
        Planks(s, lid, 58, 206, 4);
        new Form(s, 1).Inside(lid, () =>
        {
            // Starts above the lid's top at 58, so that Inside trims the straps to its curve.
            foreach (var x in new[] { 62f, 350 })
                Band(s, x, 50, 28, 160);
            s.Glow(300, 70, 130, Palette.Cream, 0.5f, 0.35f);
        });
        s.Stroke(lid, 5, DarkBrass);
    }

    /// <summary>Thrown back, so that its lining shows, with the treasure heaped up before it.</summary>
    private static void OpenLid(Sheet s)
    {
        using var lid = Shapes.Curve(true,
            new(38, 210), new(34, 110), new(90, 38), new(220, 22), new(350, 38), new(406, 110), new(402, 210), new(220, 214));
        Planks(s, lid, 20, 214, 4);
        s.Stroke(lid, 8, DarkBrass);
        s.Stroke(lid, 4, Brass);
        using var lining = Shapes.Curve(true,
            new(66, 206), new(62, 122), new(106, 66), new(220, 50), new(334, 66), new(378, 122), new(374, 206), new(220, 210));
        s.Fill(lining, 0, SKColor.Parse("#7A2A38"), SKColor.Parse("#4A1A2A"));
        new Form(s, 1).Inside(lining, () => s.Glow(220, 220, 210, Palette.Amber, 1));
        using var heap = Shapes.Curve(true,
            new(50, 214), new(90, 158), new(160, 120), new(220, 108), new(286, 122), new(350, 160), new(390, 214));
        s.Fill(heap, 0, Palette.Amber, DarkBrass);
        for (var i = 0; i < 70; i++)
        {
            var x = s.Between(70, 370);
            // The heap's height at x: 100 in the middle, about 18 at x = 70 or 370. The root below
            // shrinks it from 1 to 0.37 as i grows, so later coins lie lower and in front of
            // earlier ones.
            var rise = 100 * MathF.Cos((x - 220) / 170 * MathF.PI / 2);
            s.Canvas.Save();
            s.Canvas.Translate(x, 212 - rise * MathF.Sqrt(1 - i / 80f) * s.Between(0.8f, 1));
            // Turning and scaling after the move keep the coin's middle in place, since Coin
            // paints around the origin.
            s.Canvas.RotateDegrees(s.Between(-40, 40));
            s.Canvas.Scale(0.85f);
            // At 0.2 of a turn the coin is still 0.31 of its full width, just above the 0.3 below
            // which Coin leaves out the star.
            CoinEffects.Coin(s, s.Between(0.02f, 0.2f));
            s.Canvas.Restore();
        }
        s.Glow(220, 150, 220, Palette.Cream, 0.45f);
    }

    private static void Planks(Sheet s, SKPath shape, float top, float bottom, int count)
    {
        s.Fill(shape, 0, LitWood, Wood, DarkWood);
        new Form(s, 1).Inside(shape, () =>
        {
            for (var i = 1; i < count; i++)
            {
                // Only the inner seams are drawn: the box, from 208 to 380 with a count of 3, gets
                // them at about 265 and 323.
                var y = top + (bottom - top) * i / count;
                s.Line(0, y, 440, y, 3, DarkWood.Fade(0.75f));
                s.Line(0, y + 3, 440, y + 3, 1.5f, LitWood.Fade(0.5f));
            }
            for (var i = 0; i < 60; i++)
            {
                float x = s.Between(0, 400), y = s.Between(top, bottom);
                s.Line(x, y, x + s.Between(30, 110), y + s.Between(-2, 2), 1.4f, DarkWood.Fade(0.22f));
            }
        });
    }

    private static void Band(Sheet s, float x, float y, float width, float height)
    {
        using var band = Shapes.Box(x, y, width, height, 5);
        s.Fill(band, SKShader.CreateLinearGradient(new SKPoint(x, y), new SKPoint(x + width, y + height),
            [Palette.Cream, Brass, DarkBrass, Brass, DarkBrass], [0, 0.2f, 0.55f, 0.75f, 1], SKShaderTileMode.Clamp));
        s.Stroke(band, 2, DarkWood.Fade(0.7f));
        // One rivet for each full 46 units of the longer side, so 388 gives 8 and 178 gives 3. A
        // band shorter than 46 gets none, and the loop with its division is skipped.
        var (rivets, across) = width > height ? ((int)(width / 46), true) : ((int)(height / 46), false);
        for (var i = 0; i < rivets; i++)
        {
            var part = (i + 0.5f) / rivets;
            var (cx, cy) = across ? (x + width * part, y + height / 2) : (x + width / 2, y + height * part);
            s.Oval(cx, cy + 1.5f, 4.5f, 4.5f, DarkWood.Fade(0.6f));
            s.Oval(cx, cy, 4, 4, Palette.Cream);
        }
    }

    private static void Lock(Sheet s, float y)
    {
        s.Rect(186, y - 34, 68, 76, Palette.Ink.Fade(0.5f), 14, 6);
        s.Rect(186, y - 38, 68, 76, 14, Palette.Cream, Brass, DarkBrass);
        s.Oval(220, y - 8, 9, 9, DarkWood);
        using var slot = Shapes.Polygon(new(215, y - 4), new(225, y - 4), new(229, y + 20), new(211, y + 20));
        s.Fill(slot, DarkWood);
    }
}
