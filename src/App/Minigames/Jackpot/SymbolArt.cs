/*
 * Paints the reel symbols in code and renders them to images. All pairs each name with its
 * painter, and its order gives the index that IndexOf returns. Draw sets up a sheet on which the
 * painters work in units of their own, with the origin in the middle, and Smear makes a blurred
 * copy of a finished image. Painters lay their shapes from back to front, so the order of calls
 * within them decides what covers what.
 */
using SkiaSharp;
using Storvane.Studio;

namespace Storvane.App;

/// <summary>What is painted on the reels, under the names by which the service speaks of it.</summary>
internal static class SymbolArt
{
    /// <summary>
    /// The images are 256 pixels square, but painters count 224 units across, from -112 to 112. A y
    /// of 92 lands at 92 * 256 / 224 + 128, about pixel 233.
    /// </summary>
    private const int Size = 256;
    /// <summary>
    /// Kun's ears and Face share Skin, so that the ears match the head.
    /// </summary>
    private static readonly SKColor Shadow = SKColor.Parse("#7A2A2C"), Hair = SKColor.Parse("#33304A"), Skin = SKColor.Parse("#FFE3C8");

    /// <summary>In their order around the reel.</summary>
    public static IReadOnlyList<(string Name, Action<Form> Paint)> All { get; } =
    [
        ("seven", Seven), ("cherry", Cherry), ("rabbit", Rabbit), ("kun", Kun),
        ("lemon", Lemon), ("heart", Heart), ("Quillon", Quill), ("chan", Chan),
    ];

    /// <summary>
    /// The match is exact, including case: "Quillon" is found and "quillon" is not. Null or an
    /// unknown name gives -1, the value that Slot's TargetSymbol uses for no symbol.
    /// </summary>
    public static int IndexOf(string? name)
    {
        for (var i = 0; i < All.Count; i++)
            if (All[i].Name == name)
                return i;
        return -1;
    }

    /// <summary>
    /// The sheet is disposed on return, so the result is a snapshot of it.
    /// </summary>
    public static SKImage Draw(Action<Form> paint)
    {
        using var sheet = new Sheet(Size, Size);
        sheet.Canvas.Translate(Size / 2f, Size / 2f);
        sheet.Canvas.Scale(Size / 224f);
        paint(new Form(sheet, 1));
        // Painters may leave the canvas moved, as Kun does, so the matrix is cleared before the
        // grain goes over the sheet.
        sheet.Canvas.ResetMatrix();
        sheet.Grain(0.04f);
        return sheet.Snapshot();
    }

    /// <summary>A symbol with motion blur, for a fast reel.</summary>
    public static SKImage Smear(SKImage symbol)
    {
        using var sheet = new Sheet(Size, Size);
        // The blur is only vertical, along the way the reel runs, with a sigma of about 28 pixels.
        // Slot changes to a symbol's Smear when more than half a symbol passes between two frames.
        using var blur = SKImageFilter.CreateBlur(0, Size / 9f);
        using var paint = new SKPaint { ImageFilter = blur };
        sheet.Canvas.DrawImage(symbol, 0, 0, new SKSamplingOptions(), paint);
        return sheet.Snapshot();
    }

    /// <summary>
    /// Both stalks end at (22, -82), where the leaf covers the joint. Their lower ends lie inside
    /// the fruits, which are therefore painted last.
    /// </summary>
    private static void Cherry(Form form)
    {
        var sheet = form.Sheet;
        using var left = Shapes.Curve(false, new(-40, 22), new(-26, -34), new(22, -82));
        using var right = Shapes.Curve(false, new(44, 34), new(44, -24), new(22, -82));
        sheet.Stroke(left, 8, Palette.Leaf.To(Palette.Ink, 0.25f));
        sheet.Stroke(right, 8, Palette.Leaf.To(Palette.Ink, 0.25f));
        using var leaf = Shapes.Curve(true, new(20, -84), new(-8, -98), new(-62, -88), new(-86, -58), new(-42, -50), new(0, -62));
        form.Fill(leaf, Palette.Leaf, Palette.Leaf.To(Palette.Ink, 0.4f), 12, 4);
        foreach (var (x, y, radius) in new[] { (-42f, 48f, 44f), (46f, 58f, 40f) })
        {
            using var fruit = Shapes.Oval(x, y, radius, radius * 0.96f);
            form.Fill(fruit, SKColor.Parse("#D8413A"), Shadow, 20, 5, 10);
            // The shine scales with the fruit and sits up and to the right, as it does on the
            // heart.
            sheet.Oval(x + radius * 0.32f, y - radius * 0.38f, radius * 0.2f, radius * 0.13f, SKColors.White.Fade(0.75f), 2);
        }
    }

    private static void Heart(Form form)
    {
        using var builder = new SKPathBuilder();
        // The right half mirrors the left, from the tip at (0, 88) to the notch at (0, -44) and
        // back. If one point moves, its twin with the opposite x has to move too.
        builder.MoveTo(0, 88);
        builder.CubicTo(-34, 62, -96, 22, -96, -30);
        builder.CubicTo(-96, -88, -26, -98, 0, -44);
        builder.CubicTo(26, -98, 96, -88, 96, -30);
        builder.CubicTo(96, 22, 34, 62, 0, 88);
        using var heart = builder.Detach();
        form.Fill(heart, SKColor.Parse("#EC7C86"), SKColor.Parse("#B0465E"), 26, 6, 14);
        form.Sheet.Oval(46, -48, 18, 11, SKColors.White.Fade(0.7f), 3);
    }

    private static void Lemon(Form form)
    {
        var canvas = form.Sheet.Canvas;
        canvas.Save();
        // The fruit is described lying level and tilted by the canvas. Its pores and shine belong
        // inside the tilt, while the leaf after Restore is in upright coordinates.
        canvas.RotateDegrees(-28);
        using var fruit = Shapes.Curve(true,
            new(-98, 4), new(-82, -16), new(-50, -54), new(0, -66), new(50, -54), new(82, -16), new(98, 0), new(82, 18),
            new(50, 56), new(0, 68), new(-50, 56), new(-82, 22));
        form.Fill(fruit, SKColor.Parse("#F7C93F"), SKColor.Parse("#C98420"), 24, 6, 14);
        for (var i = 0; i < 26; i++)
            form.Sheet.Oval(form.Sheet.Between(-62, 62), form.Sheet.Between(-42, 44), 2, 1.6f, SKColor.Parse("#C98420").Fade(0.35f));
        form.Sheet.Oval(34, -36, 20, 9, SKColors.White.Fade(0.7f), 3);
        canvas.Restore();
        using var leaf = Shapes.Curve(true, new(70, -52), new(44, -60), new(20, -84), new(24, -104), new(58, -100), new(80, -80));
        form.Fill(leaf, Palette.Leaf, Palette.Leaf.To(Palette.Ink, 0.4f), 10, 4);
    }

    /// <summary>
    /// The ears go first, so that the head covers their lower ends. Each outline has to precede its
    /// fill, which hides the inner half of the stroke and leaves about 4 of its 8 units showing.
    /// </summary>
    private static void Rabbit(Form form)
    {
        var sheet = form.Sheet;
        var fur = SKColor.Parse("#FFFBF4");
        var shade = SKColor.Parse("#A9A3BC");
        sheet.Canvas.Save();
        sheet.Canvas.Translate(0, 12);
        foreach (var side in new[] { -1, 1 })
        {
            // Each ear has its own save and restore; otherwise the second would be placed relative
            // to the first.
            sheet.Canvas.Save();
            sheet.Canvas.Translate(side * 32, -30);
            sheet.Canvas.RotateDegrees(side * 12);
            using var ear = Shapes.Oval(0, -34, 19, 46);
            Outline(sheet, ear);
            form.Fill(ear, fur, shade, 8, 0);
            sheet.Oval(0, -32, 9, 32, Palette.Rose, 2);
            sheet.Canvas.Restore();
        }
        using var head = Shapes.Curve(true,
            new(0, -48), new(52, -36), new(80, 12), new(70, 58), new(34, 84), new(-34, 84), new(-70, 58), new(-80, 12), new(-52, -36));
        Outline(sheet, head);
        form.Fill(head, fur, shade, 18, 0, 12);
        foreach (var side in new[] { -1, 1 })
        {
            sheet.Oval(side * 32, 16, 8, 11, Palette.Ink);
            sheet.Oval(side * 32 + 3, 12, 3, 4, SKColors.White);
            sheet.Oval(side * 50, 42, 14, 9, Palette.Rose.Fade(0.7f), 4);
        }
        sheet.Oval(0, 36, 8, 6, SKColor.Parse("#D96A74"));
        // The two arcs run from -16 to 0 and from 0 to 16, and meet under the nose.
        Bow(sheet, -8, 48, 8, 14, 4.5f, Palette.Ink.Fade(0.75f));
        Bow(sheet, 8, 48, 8, 14, 4.5f, Palette.Ink.Fade(0.75f));
        sheet.Canvas.Restore();
    }

    private static void Seven(Form form)
    {
        using var seven = Shapes.Polygon(
            new(-72, -88), new(82, -88), new(82, -50), new(20, 92), new(-34, 92), new(26, -42),
            new(-42, -42), new(-42, -22), new(-72, -22));
        // Strokes are centred on the edge, so the widest goes first. The cream then reaches 6
        // units out, the dark rim 11, and the fill covers the inner halves. The rim ends at y 103,
        // within the 112 of the sheet.
        form.Sheet.Stroke(seven, 22, SKColor.Parse("#7A2A2C"));
        form.Sheet.Stroke(seven, 12, Palette.Cream);
        form.Fill(seven, Palette.Ember, SKColor.Parse("#A8322C"), 14, 5, 8);
    }

    /// <summary>
    /// The written line stays level while the feather is turned by 32 degrees. That brings the
    /// nib's end from (1, 92) to about (-48, 79), next to the line.
    /// </summary>
    private static void Quill(Form form)
    {
        var sheet = form.Sheet;
        using var line = Shapes.Curve(false, new(-84, 86), new(-40, 70), new(-6, 88), new(40, 76), new(84, 86));
        sheet.Stroke(line, 7, Palette.Deep);
        sheet.Canvas.Save();
        sheet.Canvas.RotateDegrees(32);
        using var feather = Shapes.Curve(true,
            new(0, 44), new(-30, 12), new(-36, -32), new(-22, -80), new(8, -112), new(26, -74), new(34, -28), new(24, 16));
        form.Fill(feather, Palette.Slate.To(Palette.Mist, 0.35f), Palette.Night, 20, 6, 12);
        // The notches go up the left side from y 24 to -72. Their far ends move by 22 a step and
        // not 24, so they flatten towards the top: the first rises by 20, the last by 12.
        for (var i = 0; i < 5; i++)
            sheet.Line(-1, 24 - i * 24, -26, 4 - i * 22, 3, Palette.Night.Fade(0.4f));
        using var shaft = Shapes.Curve(false, new(0, 86), new(-2, 20), new(6, -100));
        sheet.Stroke(shaft, 6, Palette.Cream);
        using var nib = Shapes.Polygon(new(-7, 54), new(7, 54), new(1, 92), new(-2, 92));
        sheet.Fill(nib, Palette.Amber);
        sheet.Canvas.Restore();
    }

    private static void Kun(Form form)
    {
        // This shift is not undone here; Draw resets the matrix afterwards. It lowers the whole
        // head by 8 units, so the hair's top at -112 comes to -104.
        form.Sheet.Canvas.Translate(0, 8);
        foreach (var side in new[] { -1, 1 })
        {
            using var ear = Shapes.Oval(side * 76, 18, 14, 17);
            form.Fill(ear, Skin, SKColor.Parse("#E8A583"), 6, 0);
        }
        Face(form);
        using var hair = Shapes.Curve(true,
            new(-78, 8), new(-82, -40), new(-56, -78), new(-14, -90), new(-22, -110), new(6, -98), new(26, -112), new(28, -90),
            new(62, -74), new(84, -36), new(78, 8), new(64, -16), new(40, -28), new(0, -20), new(-26, -34), new(-44, -14), new(-64, -20));
        form.Fill(hair, Hair, Palette.Ink, 14, 5, 8);
    }

    /// <summary>
    /// The hair is in two parts, with the face between them: the back must come before Face and the
    /// fringe after it.
    /// </summary>
    private static void Chan(Form form)
    {
        using var back = Shapes.Curve(true,
            new(-60, -70), new(0, -98), new(60, -70), new(92, 0), new(90, 66), new(58, 88), new(-58, 88), new(-90, 66), new(-92, 0));
        form.Fill(back, SKColor.Parse("#6A4038"), Palette.Ink, 18, 5, 8);
        Face(form);
        using var fringe = Shapes.Curve(true,
            new(-78, 12), new(-78, -40), new(-40, -82), new(0, -90), new(44, -80), new(78, -38), new(78, 12),
            new(58, -22), new(0, -36), new(-58, -22));
        form.Fill(fringe, SKColor.Parse("#7C4C40"), SKColor.Parse("#4A2A2C"), 12, 5, 8);
        for (var i = 0; i < 5; i++)
        {
            // Five petals, 72 degrees apart, lie 15 units from (54, -58). The first is straight
            // below at (54, -43), and the amber dot goes last to cover their inner ends.
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
            form.Sheet.Oval(54 + 15 * sin, -58 + 15 * cos, 12, 12, Palette.Rose);
        }
        form.Sheet.Oval(54, -58, 8, 8, Palette.Amber);
    }

    /// <summary>
    /// Kun and Chan share this face. It fills the whole head, so whatever belongs behind it has to
    /// be painted before the call, and hair over the forehead after it.
    /// </summary>
    private static void Face(Form form)
    {
        var sheet = form.Sheet;
        using var head = Shapes.Oval(0, 10, 74, 72);
        form.Fill(head, Skin, SKColor.Parse("#E8A583"), 14, 0, 12);
        foreach (var side in new[] { -1, 1 })
        {
            Bow(sheet, side * 30, 20, 12, -16, 6, Palette.Ink);
            sheet.Oval(side * 46, 38, 13, 8, Palette.Rose.Fade(0.75f), 4);
        }
        Bow(sheet, 0, 44, 12, 16, 5, SKColor.Parse("#A8463C"));
    }

    /// <summary>A closed eye or a smile: an arc over a width, as deep as its middle is pulled.</summary>
    private static void Bow(Sheet sheet, float x, float y, float half, float pull, float width, SKColor color)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(x - half, y);
        // A quadratic curve goes only halfway to its control point, so the middle lies pull / 2
        // from y. The mouth at 44 with a pull of 16 reaches 52; a negative pull arches upwards, as
        // for the eyes.
        builder.QuadTo(x, y + pull, x + half, y);
        using var bow = builder.Detach();
        sheet.Stroke(bow, width, color);
    }

    /// <summary>Gives white shapes an outline, so that they stand out from the paper.</summary>
    private static void Outline(Sheet sheet, SKPath shape) => sheet.Stroke(shape, 8, Palette.Slate.To(Palette.Rose, 0.35f));
}
