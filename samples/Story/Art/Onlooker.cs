using SkiaSharp;

namespace Storvane.Samples.Story;

internal enum Headwear { Nothing, Bun, Hat, Cap, Scarf }

/// <summary>Somebody from behind, who looks at a light in the middle of the picture and hides a parcel behind their back.</summary>
internal static class Onlooker
{
    /// <param name="head">The middle of the head.</param>
    /// <param name="size">Half the head's height.</param>
    public static void Draw(Sheet s, SKPoint head, float size, SKColor coat, SKColor hair, Headwear wears)
    {
        SKPoint At(float right, float down) => new(head.X + size * right, head.Y + size * down);
        var form = new Form(s, head.X < Backdrop.ScreenWidth / 2f ? 1 : -1);
        var skin = SKColor.Parse("#D9A17E").To(Palette.Night, 0.25f);
        void Fill(SKColor color, params SKPoint[] points)
        {
            using var shape = Shapes.Curve(true, points);
            form.Fill(shape, color, color.To(Palette.Night, 0.75f), size * 0.35f, size * 0.06f, size * 0.22f);
        }
        void Fold(float width, SKColor color, params SKPoint[] line)
        {
            using var fold = Taper.Line(t => size * width * MathF.Sin((0.1f + 0.9f * t) * MathF.PI), line);
            s.Fill(fold, color, size * 0.05f);
        }

        Fill(skin, At(-0.36f, 0.5f), At(0.36f, 0.5f), At(0.42f, 1.5f), At(-0.42f, 1.5f));
        foreach (var side in new[] { -1, 1 })
            Fill(skin, At(side * 0.74f, -0.1f), At(side * 0.94f, -0.14f), At(side * 0.92f, 0.24f), At(side * 0.74f, 0.36f));

        // A coat with a collar and a seam down the back; the arms bend behind it.
        Fill(coat, At(-2.3f, 22), At(-1.9f, 12), At(-1.5f, 6.4f), At(-1.62f, 3.6f), At(-1.66f, 2.3f), At(-1.3f, 1.72f), At(-0.5f, 1.36f),
            At(0.5f, 1.36f), At(1.3f, 1.72f), At(1.66f, 2.3f), At(1.62f, 3.6f), At(1.5f, 6.4f), At(1.9f, 12), At(2.3f, 22));
        Fold(0.12f, coat.To(Palette.Ink, 0.6f), At(0, 1.7f), At(0.04f, 4), At(0, 9), At(0, 20));
        foreach (var side in new[] { -1, 1 })
        {
            Fold(0.3f, coat.To(Palette.Ink, 0.45f), At(side * 0.7f, 7.4f), At(side * 0.95f, 11), At(side * 1.3f, 20));
            Fill(coat, At(side * 1.05f, 1.66f), At(side * 1.6f, 1.9f), At(side * 1.98f, 2.8f), At(side * 2.14f, 4.6f),
                At(side * 1.9f, 5.6f), At(side * 0.62f, 6.36f), At(side * 0.46f, 5.6f), At(side * 1.3f, 4.7f), At(side * 1.28f, 3.2f));
        }
        Fill(coat.To(Palette.Mist, 0.12f), At(-0.62f, 1.22f), At(0, 1.34f), At(0.62f, 1.22f), At(0.84f, 1.66f), At(0, 1.9f),
            At(-0.84f, 1.66f));

        DrawParcel(s, At(-0.8f, 5.2f), size);
        foreach (var side in new[] { -1, 1 })
            Fill(skin, At(side * 0.98f, 5.66f), At(side * 0.7f, 5.62f), At(side * 0.42f, 5.8f), At(side * 0.46f, 6.24f),
                At(side * 0.9f, 6.36f));

        Fill(hair, At(-0.7f, 0.62f), At(-0.86f, -0.2f), At(-0.6f, -0.88f), At(0, -1.06f), At(0.6f, -0.88f), At(0.86f, -0.2f),
            At(0.7f, 0.62f), At(0.3f, 0.86f), At(-0.3f, 0.86f));
        foreach (var part in new[] { -0.46f, -0.16f, 0.16f, 0.46f })
            Fold(0.08f, hair.To(Palette.Ink, 0.6f), At(part * 0.5f, -0.7f), At(part, 0), At(part * 0.9f, 0.74f));
        switch (wears)
        {
            case Headwear.Bun:
                Fill(hair, At(-0.4f, -0.98f), At(0, -1.5f), At(0.4f, -0.98f), At(0.26f, -0.66f), At(-0.26f, -0.66f));
                break;
            case Headwear.Hat:
                Fill(coat.To(Palette.Ink, 0.3f), At(-0.84f, -0.3f), At(-0.76f, -1.1f), At(-0.4f, -1.46f), At(0.4f, -1.46f),
                    At(0.76f, -1.1f), At(0.84f, -0.3f));
                Fill(coat.To(Palette.Ink, 0.15f), At(-1.5f, -0.26f), At(0, -0.52f), At(1.5f, -0.26f), At(0, 0.02f));
                break;
            case Headwear.Cap:
                Fill(coat.To(Palette.Ink, 0.25f), At(-0.92f, -0.24f), At(-1.04f, -0.8f), At(-0.5f, -1.26f), At(0.5f, -1.26f),
                    At(1.04f, -0.8f), At(0.92f, -0.24f), At(0, -0.08f));
                break;
            case Headwear.Scarf:
                Fill(Palette.Ember.To(Palette.Night, 0.3f), At(-0.92f, 0.3f), At(-0.94f, -0.5f), At(-0.5f, -1.1f), At(0.5f, -1.1f),
                    At(0.94f, -0.5f), At(0.92f, 0.3f), At(0.4f, 1.1f), At(0, 1.64f), At(-0.4f, 1.1f));
                break;
        }
    }

    private static void DrawParcel(Sheet s, SKPoint corner, float size)
    {
        var (width, height, middle) = (size * 1.6f, size * 1.36f, corner.X + size * 0.8f);
        s.Rect(corner.X, corner.Y, width, height, size * 0.1f, Palette.Paper, Palette.Cream.To(Palette.Slate, 0.3f));
        s.Line(middle, corner.Y, middle, corner.Y + height, size * 0.08f, Palette.Ember);
        s.Line(corner.X, corner.Y + size * 0.6f, corner.X + width, corner.Y + size * 0.6f, size * 0.08f, Palette.Ember);
        foreach (var side in new[] { -1, 1 })
        {
            using var loop = Shapes.Curve(true, new(middle, corner.Y), new(middle + side * size * 0.42f, corner.Y - size * 0.34f),
                new(middle + side * size * 0.36f, corner.Y));
            s.Stroke(loop, size * 0.07f, Palette.Ember);
        }
    }
}
