/*
 * Flips its value on a tap and slides a knob to the matching side. Value changes and calls Changed
 * at once, while _shown follows it in Tick, from 0 for off to 1 for on, and affects only the
 * drawing.
 */
using SkiaSharp;

namespace Storvane.Host;

/// <summary>A switch that is on or off.</summary>
public sealed class Toggle : Control
{
    /// <summary>
    /// Larger than half the height, so Surface cuts it down to fully round ends.
    /// </summary>
    private static readonly Surface Off = Theme.Field with { Radius = Theme.Touch };
    private static readonly Surface On = Off with { Fill = Theme.Amber, Edge = default };
    private static readonly Surface Knob = new(Theme.Paper, Theme.Touch);
    private float _shown;

    public Toggle()
    {
        Width = 11 * Theme.Step;
        Height = 6 * Theme.Step;
        Horizontal = Vertical = Align.Center;
        TakesHits = true;
    }

    /// <summary>Called when the value changes, whether the reader or the program changes it.</summary>
    public Action<bool>? Changed { get; set; }

    public bool Value
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Changed?.Invoke(value);
        }
    }

    protected override SKSize MeasureContent(SKSize room) => default;

    protected override void Tick(Input input, float seconds) => _shown = Motion.Toward(_shown, Value ? 1 : 0, seconds / Theme.Quick);

    protected override void DrawContent(SKCanvas canvas)
    {
        Off.Draw(canvas, Box);
        // Laid over the off look with _shown as opacity, so the colour fades in.
        On.Draw(canvas, Box, _shown);
        var size = Box.Height - Theme.Step;
        // In a box of 88 by 48 the knob is 40 wide and travels 40, from 4 to 44, which leaves 4 at
        // either end.
        var left = Box.Left + Theme.Step / 2 + (Box.Width - Box.Height) * Motion.Soft(_shown);
        Knob.Draw(canvas, SKRect.Create(left, Box.Top + Theme.Step / 2, size, size));
    }

    protected internal override void Release(bool tapped)
    {
        if (tapped)
            Value = !Value;
    }
}
