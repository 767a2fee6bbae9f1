using System.Numerics;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>A text in the world: its style's sizes are local units.</summary>
public sealed class TextDrawable(TextBlock text) : Drawable(new Material())
{
    /// <summary>Owned: freed with the drawable.</summary>
    public TextBlock Text { get; } = text;

    /// <summary>The point of the text that lies on the object's place, from (0, 0) at the lower left to (1, 1).</summary>
    public Vector2 Anchor { get; set; } = new(0.5f, 0.5f);

    public override Bounds LocalBounds
    {
        get
        {
            var size = new Vector2(Text.Size.Width, Text.Size.Height);
            return new Bounds(-Anchor * size, (Vector2.One - Anchor) * size);
        }
    }

    public override void Draw(SKCanvas canvas)
    {
        var box = LocalBounds;
        canvas.Scale(1, -1);
        Text.Draw(canvas, box.Min.X, -box.Max.Y, Color);
    }

    public override void Dispose()
    {
        Text.Dispose();
        base.Dispose();
    }
}
