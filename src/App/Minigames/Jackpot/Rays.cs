/*
 * Draws the glow behind the treasure chest from one mesh of triangles, which is built once and
 * shared. Tick only adds up time; DrawContent derives both rotations from it and draws the mesh
 * twice. The mesh has a radius of 1 and is scaled to half the width of the box, while Strength
 * fades it as a whole.
 */
using SkiaSharp;
using Storvane.Host;
using Storvane.Studio;

namespace Storvane.App;

/// <summary>Two wheels of soft light that turn against each other.</summary>
internal sealed class Rays : Control
{
    private const int Beams = 9;
    private static readonly SKVertices Wheel = MakeWheel();
    private readonly SKPaint _light = new() { BlendMode = SKBlendMode.Screen };
    private float _time;

    /// <summary>The brightness from 0 to 1; more counts as 1.</summary>
    public float Strength { get; set; }

    protected override SKSize MeasureContent(SKSize room) => room;

    protected override void Tick(Input input, float seconds) => _time += seconds;

    protected override void DrawContent(SKCanvas canvas)
    {
        // Treasure drives Strength with an easing that overshoots 1, hence the clamp. Modulate
        // multiplies this alpha into that of each corner.
        _light.ColorF = new SKColorF(1, 1, 1, Math.Clamp(Strength, 0, 1));
        canvas.Translate(Box.MidX, Box.MidY);
        canvas.Scale(Box.Width / 2);
        foreach (var speed in new[] { 13.3f, -17.1f })
        {
            // Without the save and restore, the second wheel would turn on top of the first one's
            // rotation.
            canvas.Save();
            canvas.RotateDegrees(-speed * _time);
            canvas.DrawVertices(Wheel, SKBlendMode.Modulate, _light);
            canvas.Restore();
        }
    }

    /// <summary>A glow in the middle, and beams that are widest halfway out and fade to their sides and ends.</summary>
    private static SKVertices MakeWheel()
    {
        var (corners, colors) = (new List<SKPoint>(), new List<SKColor>());
        const int sides = 24;
        for (var i = 0; i < sides; i++)
        {
            Add(0, 0, 0.5f);
            Add(0.62f, i * MathF.Tau / sides, 0);
            Add(0.62f, (i + 1) * MathF.Tau / sides, 0);
        }
        for (var i = 0; i < Beams; i++)
        {
            // The remainders run 0, 2, 1, which gives half widths of 0.13, 0.25 and 0.19 radians
            // in turn.
            var half = 0.13f + 0.06f * (i * 5 % 3);
            // Beams are 40 degrees apart, plus up to 0.39 of a step, so that the wheel looks
            // irregular.
            var heading = (i + 0.13f * (i % 4)) * MathF.Tau / Beams;
            foreach (var side in new[] { -half, half })
            {
                // Each side of a beam is two triangles, one from the centre to halfway out and one
                // from there to the tip. Alpha blends between corners, so the zeros at the side
                // and the tip make the soft edges.
                Add(0, 0, 0.12f);
                Add(0.5f, heading, 0.26f);
                Add(0.5f, heading + side, 0);
                Add(0.5f, heading, 0.26f);
                Add(0.5f, heading + side, 0);
                Add(1, heading, 0);
            }
        }
        return SKVertices.CreateCopy(SKVertexMode.Triangles, [.. corners], [.. colors]);

        void Add(float distance, float angle, float alpha)
        {
            var (sin, cos) = MathF.SinCos(angle);
            corners.Add(new SKPoint(distance * cos, distance * sin));
            colors.Add(Palette.Cream.To(Palette.Amber, 0.4f).Fade(alpha));
        }
    }
}
