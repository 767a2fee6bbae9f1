using SkiaSharp;

namespace Storvane.Samples.Story;

/// <summary>What sets one face apart from another.</summary>
internal sealed record Features
{
    public required SKColor Skin { get; init; }
    public required SKColor SkinShade { get; init; }
    public required SKColor Brow { get; init; }
    public required SKColor Iris { get; init; }

    /// <summary>Between the eyes.</summary>
    public required SKPoint Centre { get; init; }

    /// <summary>Half the distance between the eyes.</summary>
    public float Apart { get; init; } = 48;

    /// <summary>1 when the face is turned a little to the right, −1 to the left.</summary>
    public required float Turn { get; init; }

    public float EyeWidth { get; init; } = 26;
    public float EyeHeight { get; init; } = 18;
    public float BrowWidth { get; init; } = 9;
    public float BrowHeight { get; init; } = 42;
    public float NoseDrop { get; init; } = 44;
    public float MouthDrop { get; init; } = 78;
    public float Lash { get; init; } = 7;

    /// <summary>How far the lashes reach beyond the outer corner.</summary>
    public float Flick { get; init; } = 0.2f;
}

/// <summary>Eyes that close, brows and mouths in several moods.</summary>
internal sealed class Face(Features features)
{
    public static readonly string[] Moods = ["neutral", "smile", "surprised", "sad"];

    /// <summary>The slots that change with the mood.</summary>
    public static readonly string[] MoodSlots = ["underlidLeft", "lidLeft", "underlidRight", "lidRight", "browLeft", "browRight", "mouth"];

    /// <summary>Speaking mouths. They cover the mouth that shows the mood, which is visible again in every pause.</summary>
    public static readonly string[] Sounds = ["ah", "eh", "oh"];

    private static readonly SKColor White = SKColor.Parse("#FBF4EA"), Lips = SKColor.Parse("#B0655C"), Inside = SKColor.Parse("#7B3038"),
        Tongue = SKColor.Parse("#D57F7C"), Ink = SKColor.Parse("#262430");

    /// <summary>Adds everything but the skin itself. The joints "face", "gaze", "browLeft", "browRight" and "mouth" are expected.</summary>
    public void AddTo(Figure figure)
    {
        figure.Part("nose", "face", DrawNose);
        foreach (var side in new[] { -1, 1 })
        {
            var name = side < 0 ? "Left" : "Right";
            figure.Part("white" + name, "face", sheet => DrawWhite(sheet, side));
            figure.Part("iris" + name, "gaze", sheet => DrawIris(sheet, side));
            foreach (var mood in Moods)
            {
                figure.Part("underlid" + name, "face", sheet => DrawLower(sheet, side, mood), mood);
                figure.Part("lid" + name, "face", sheet => DrawLid(sheet, side, mood), mood)
                    .Becomes(point => Closed(point, side, mood), LidNet(side, mood));
            }
        }
        foreach (var (side, brow) in new[] { (-1, "browLeft"), (1, "browRight") })
        {
            foreach (var mood in Moods)
                figure.Part(brow, brow, sheet => DrawBrow(sheet, side, mood), mood);
        }
        foreach (var mood in Moods)
            figure.Part("mouth", "mouth", sheet => DrawMouth(sheet, mood), mood);
        foreach (var sound in Sounds)
            figure.Part("speech", "mouth", sheet => DrawSpeech(sheet, sound), sound);
        figure.Hidden.Add("speech");
    }

    /// <summary>Adds a motion for each mood, to be played over what the body does.</summary>
    public static void AddMoods(Figure figure)
    {
        foreach (var mood in Moods)
        {
            var motion = figure.Motion(mood, 1);
            foreach (var slot in MoodSlots)
                motion.Show(slot, (0, mood));
        }
    }

    /// <summary>Painted on the skin.</summary>
    public void DrawBlush(Sheet sheet)
    {
        foreach (var side in new[] { -1, 1 })
        {
            sheet.Oval(Eye(side).X + side * 8, features.Centre.Y + features.NoseDrop + 4, 25, 13, SKColor.Parse("#E58C7C").Fade(0.34f), 9);
        }
    }

    private void DrawNose(Sheet sheet)
    {
        var nose = features.Centre + new SKPoint(features.Turn * 9, features.NoseDrop);
        sheet.Oval(nose.X - features.Turn * 3, nose.Y + 3, 9, 4, features.SkinShade.Fade(0.95f), 1.6f);
        SKPoint Beside(float x, float y) => nose + new SKPoint(-features.Turn * x, y);
        using var bridge = Shapes.Curve(false, Beside(13, -30), Beside(11, -12), Beside(12, 0));
        sheet.Stroke(bridge, 5, features.SkinShade.Fade(0.35f), 3);
        sheet.Oval(nose.X + features.Turn * 3, nose.Y - 6, 4, 4.5f, Palette.Paper.Fade(0.55f), 2);
    }

    /// <summary>The far eye is a little narrower.</summary>
    private SKPoint Eye(int side) => features.Centre + new SKPoint(side * (features.Apart - (side == features.Turn ? 3 : 0)), 0);

    private float Width(int side) => features.EyeWidth * (side == features.Turn ? 0.9f : 1);

    /// <summary>How open the lids are, and how far the lower one is raised.</summary>
    private static (float Upper, float Lower) Openness(string mood) => mood switch
    {
        "smile" => (0.92f, 0.42f),
        "surprised" => (1.18f, 1),
        "sad" => (0.78f, 0.9f),
        _ => (1, 0.9f)
    };

    /// <summary>The edge of the upper lid; x runs from the inner corner, −1, to the outer one, 1.</summary>
    private float Upper(float x, string mood)
    {
        var bow = MathF.Pow(Math.Max(0, 1 - x * x), 0.62f);
        var droop = mood == "sad" ? x * 3.2f : -x * 1.8f;
        return features.Centre.Y - features.EyeHeight * Openness(mood).Upper * bow + droop;
    }

    private float Lower(float x, string mood) =>
        features.Centre.Y + 9.5f * Openness(mood).Lower * MathF.Pow(Math.Max(0, 1 - x * x), 0.8f) - x * 1.2f;

    private float Shut(float x) => features.Centre.Y + 7.5f * (1 - x * x) - x * 0.8f;

    private SKPath Edge(int side, Func<float, float> y, float from = -1, float to = 1)
    {
        var points = Enumerable.Range(0, 17).Select(i => from + (to - from) * i / 16f)
            .Select(x => new SKPoint(Eye(side).X + side * x * Width(side), y(x)));
        return Shapes.Curve(false, [.. points]);
    }

    /// <summary>The area between a lid's edge and a given height.</summary>
    private SKPath Beyond(int side, Func<float, float> y, float level)
    {
        using var builder = new SKPathBuilder();
        var (from, to) = (Eye(side).X - side * Width(side) * 1.5f, Eye(side).X + side * Width(side) * 1.5f);
        builder.MoveTo(from, level);
        builder.LineTo(from, y(-1));
        for (var i = 0; i <= 32; i++)
            builder.LineTo(Eye(side).X + side * (i / 16f - 1) * Width(side), y(i / 16f - 1));
        builder.LineTo(to, y(1));
        builder.LineTo(to, level);
        builder.Close();
        return builder.Detach();
    }

    private void DrawWhite(Sheet sheet, int side)
    {
        var eye = Eye(side);
        sheet.Oval(eye.X, eye.Y - 3, Width(side) + 1, features.EyeHeight * 1.25f, White);
        sheet.Oval(eye.X, eye.Y - features.EyeHeight, Width(side), 9, SKColor.Parse("#B9A5A6").Fade(0.7f), 4);
    }

    private void DrawIris(Sheet sheet, int side)
    {
        var place = Eye(side) + new SKPoint(features.Turn * 1.8f, -3.6f);
        var (across, up) = (features.EyeWidth * 0.62f, features.EyeHeight * 1.02f);
        using var iris = Shapes.Oval(place.X, place.Y, across, up);
        sheet.Fill(iris, 0, features.Iris.To(Ink, 0.62f), features.Iris, features.Iris.To(Palette.Cream, 0.45f));
        sheet.Oval(place.X, place.Y - 1, across * 0.46f, up * 0.5f, Ink);
        sheet.Oval(place.X + features.Turn * across * 0.36f, place.Y - up * 0.42f, 4.4f, 4.8f, SKColors.White);
        sheet.Oval(place.X - features.Turn * across * 0.4f, place.Y + up * 0.42f, 2.3f, 2.2f, SKColors.White.Fade(0.7f));
    }

    private void DrawLower(Sheet sheet, int side, string mood)
    {
        using var below = Beyond(side, x => Lower(x, mood), features.Centre.Y + 60);
        var form = new Form(sheet, 1);
        form.Inside(below, () => sheet.Oval(Eye(side).X, features.Centre.Y + 13, Width(side) + 5, 14, features.Skin, 3));
        using var edge = Edge(side, x => Lower(x, mood), -0.55f, 0.97f);
        sheet.Stroke(edge, 2.2f, features.SkinShade.To(Ink, 0.25f).Fade(0.75f), 0.5f);
        if (mood == "smile")
        {
            using var fold = Edge(side, x => Lower(x, mood) + 6 + x * x * 2, -0.5f, 0.6f);
            sheet.Stroke(fold, 2, features.SkinShade.Fade(0.6f), 1);
        }
    }

    private void DrawLid(Sheet sheet, int side, string mood)
    {
        var eye = Eye(side);
        using var above = Beyond(side, x => Upper(x, mood), features.Centre.Y - 80);
        new Form(sheet, 1).Inside(above, () =>
        {
            sheet.Oval(eye.X, eye.Y - 17, Width(side) + 7, 27, features.Skin, 2.5f);
            using var fold = Edge(side, x => Upper(x, mood) - 7.5f, -0.6f, 0.95f);
            sheet.Stroke(fold, 2, features.SkinShade.Fade(0.8f), 0.7f);
        });

        // Lashes grow thicker towards the outer corner.
        using var lashes = new SKPathBuilder();
        float Thick(float x) => features.Lash * (0.45f + 0.55f * MathF.Pow((x + 1) / 2, 0.8f)) * (x > 0.9f ? 0.8f : 1);
        for (var i = 0; i <= 32; i++)
            Add(lashes, side, i / 16f - 1, Upper(i / 16f - 1, mood) + 1, i == 0);
        Add(lashes, side, 1 + features.Flick, Upper(1, mood) - 17 * features.Flick, false);
        for (var i = 32; i >= 0; i--)
            Add(lashes, side, i / 16f - 1, Upper(i / 16f - 1, mood) - Thick(i / 16f - 1), false);
        lashes.Close();
        using var line = lashes.Detach();
        sheet.Fill(line, features.Brow.To(Ink, 0.75f));
    }

    private void Add(SKPathBuilder path, int side, float x, float y, bool first)
    {
        var point = new SKPoint(Eye(side).X + side * x * Width(side), y);
        if (first)
            path.MoveTo(point);
        else
            path.LineTo(point);
    }

    /// <summary>The upper rows stay on the brow bone, the two lowest hold the lashes between them.</summary>
    private Net LidNet(int side, string mood) => Net.Of(13, 5, (u, v) =>
    {
        var x = (u * 2 - 1) * 1.35f;
        var edge = Upper(Math.Clamp(x, -1, 1), mood);
        var top = features.Centre.Y - 44;
        var row = (int)MathF.Round(v * 4);
        var y = row switch { 0 => top, 1 => top + (edge - 9 - top) * 0.5f, 2 => edge - 9, 3 => edge - 1, _ => edge + 4 };
        return new(Eye(side).X + side * x * Width(side), y);
    });

    private SKPoint Closed(SKPoint point, int side, string mood)
    {
        var x = Math.Clamp((point.X - Eye(side).X) * side / Width(side), -1, 1);
        var edge = Upper(x, mood);
        var top = features.Centre.Y - 44;
        var share = Math.Clamp((point.Y - top) / (edge - 9 - top), 0, 1);
        return point + new SKPoint(0, (Shut(x) - edge) * share);
    }

    private void DrawBrow(Sheet sheet, int side, string mood)
    {
        // Lifts of the inner end, the arch and the outer end.
        var (inner, arch, outer) = mood switch
        {
            "smile" => (8f, 14f, 3f),
            "surprised" => (19f, 24f, 11f),
            "sad" => (16f, 11f, -4f),
            _ => (5f, 10f, 0f)
        };
        var eye = Eye(side);
        SKPoint At(float x, float lift) => new(eye.X + side * x * Width(side), features.Centre.Y - features.BrowHeight - lift);
        using var brow = Taper.Line(t => features.BrowWidth * MathF.Min(1, 0.55f + t * 2.2f) * MathF.Pow(1 - t, 0.45f) + 0.8f,
            At(-1, inner), At(-0.35f, (inner + arch * 2) / 3), At(0.4f, arch), At(1.2f, outer));
        sheet.Fill(brow, features.Brow);
    }

    private SKPoint Mouth => features.Centre + new SKPoint(features.Turn * 7, features.MouthDrop);

    private void DrawSpeech(Sheet sheet, string sound)
    {
        sheet.Oval(Mouth.X, Mouth.Y + 3, 43, 24, features.Skin, 3);
        DrawMouth(sheet, sound);
    }

    private void DrawMouth(Sheet sheet, string mouth)
    {
        var at = Mouth;
        switch (mouth)
        {
            case "neutral": Line(21, 3.4f); break;
            case "sad": Line(16, -3.2f); break;
            case "smile": Line(29, 7.5f); break;
            case "surprised": Open(11, -9, 13); break;
            case "ah": Open(20, -3, 20); break;
            case "eh": Open(21, 2, 12); break;
            case "oh": Open(12, -7, 12); break;
        }

        void Line(float half, float bow)
        {
            using var line = Taper.Line(t => 1.6f + 2.6f * MathF.Sin(t * MathF.PI),
                at + new SKPoint(-half, -bow), at + new SKPoint(-half * 0.4f, bow * 0.5f),
                at + new SKPoint(half * 0.4f, bow * 0.5f), at + new SKPoint(half, -bow));
            sheet.Fill(line, Lips.To(Ink, 0.3f));
            sheet.Oval(at.X, at.Y + 11, half * 0.55f, 3.2f, features.SkinShade.Fade(0.75f), 2);
        }

        // How deep the upper and the lower edge hang below the corners; above 0 is a smile.
        void Open(float half, float upper, float lower)
        {
            using var shape = Lens(half, upper, lower);
            sheet.Fill(shape, Inside);
            new Form(sheet, 1).Inside(shape, () =>
            {
                sheet.Oval(at.X, at.Y + lower - 2, half * 0.62f, lower * 0.38f, Tongue, 1);
                if (half < 15)
                    return;
                using var teeth = Lens(half * 0.9f, upper - 8, upper + 5.5f);
                sheet.Fill(teeth, White);
            });
            using var lip = Taper.Line(t => 1.2f + 2.4f * MathF.Sin(t * MathF.PI), Edge(half, upper));
            sheet.Fill(lip, Lips.To(Ink, 0.25f));
            using var under = Taper.Line(t => 3.4f * MathF.Sin(t * MathF.PI), Edge(half, lower + 1));
            sheet.Fill(under, Lips.To(features.Skin, 0.3f));
            sheet.Oval(at.X, at.Y + lower + 8, half * 0.45f, 2.8f, features.SkinShade.Fade(0.7f), 2);
        }

        SKPoint[] Edge(float half, float depth) => [.. Enumerable.Range(0, 13).Select(i => i / 6f - 1)
            .Select(x => at + new SKPoint(x * half, depth * MathF.Pow(1 - x * x, depth > 8 ? 0.62f : 0.8f) - 3))];

        SKPath Lens(float half, float upper, float lower) => Shapes.Polygon([.. Edge(half, upper), .. Edge(half, lower).Reverse()]);
    }
}
