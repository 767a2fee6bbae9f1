/*
 * Turns the horizontal place of a press or drag into a value and draws the knob where that value
 * lies. Press, Drag and the program all go through the setter of Value, which clamps and then
 * reports. DrawContent and Drag hold inverse formulas over the box's width less one knob, so they
 * must change together.
 */
using System.Numerics;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>Picks a value between two ends.</summary>
public sealed class Slider : Control
{
    private const float KnobSize = 5 * Theme.Step;
    private static readonly Surface Track = new(Theme.Slate, Theme.Step);
    private static readonly Surface Filled = new(Theme.Amber, Theme.Step);
    private static readonly Surface Knob = new(Theme.Paper, KnobSize) { HasShadow = true };

    public Slider()
    {
        Height = Theme.Touch;
        Vertical = Align.Center;
        TakesHits = true;
    }

    public float Min { get; init; }
    public float Max { get; init; } = 1;

    /// <summary>Called when the value changes, whether the reader or the program changes it.</summary>
    public Action<float>? Changed { get; set; }

    public float Value
    {
        get;
        set
        {
            // Clamping before comparing means that dragging on beyond an end doesn't call Changed
            // again.
            value = Math.Clamp(value, Min, Max);
            if (field == value)
                return;
            field = value;
            Changed?.Invoke(value);
        }
    }

    protected internal override bool KeepsDrag => true;

    protected override SKSize MeasureContent(SKSize room) => new(float.IsFinite(room.Width) ? room.Width : 40 * Theme.Step, 0);

    protected override void DrawContent(SKCanvas canvas)
    {
        var knob = Box.Left + (Box.Width - KnobSize) * (Value - Min) / (Max - Min);
        var track = SKRect.Create(Box.Left, Box.MidY - Theme.Step / 2, Box.Width, Theme.Step);
        Track.Draw(canvas, track);
        Filled.Draw(canvas, track with { Right = knob + KnobSize / 2 });
        Knob.Draw(canvas, SKRect.Create(knob, Box.MidY - KnobSize / 2, KnobSize, KnobSize));
    }

    protected internal override void Press(Vector2 point) => Drag(point);

    /// <summary>
    /// Half a knob is taken off so that the knob's middle follows the pointer. In a box 240 wide,
    /// from 0 to 1, a point 120 from the left gives (120 - 20) / 200 = 0.5.
    /// </summary>
    protected internal override void Drag(Vector2 point) =>
        Value = Min + (Max - Min) * (point.X - Box.Left - KnobSize / 2) / (Box.Width - KnobSize);
}
